import {
  buildAttendanceStaffMonthlySummaries,
  type AttendanceStaffMonthlySummary,
  type AttendanceTeamMonth,
} from '@/services/staff/attendance/monthlySummaries';
import { normalizeText } from '@/values/text';

const LEVELS = {
  critical: { label: 'Critical', weight: 3 },
  needs_follow_up: { label: 'Needs follow-up', weight: 2 },
  watch: { label: 'Watch', weight: 1 },
  good: { label: 'Good', weight: 0 },
};

export type AttendanceRiskLevel = keyof typeof LEVELS;

export interface AttendanceRiskRow {
  staffId: string;
  staffName: string;
  level: AttendanceRiskLevel;
  label: string;
  reason: string;
  lateClockIns: number;
  missingClockOuts: number;
  absences: number;
  unresolvedFollowUps: number;
  seriousIssueCount: number;
  /** In percent. */
  completionRate: number;
}

/** Returns the staff whose attendance needs attention, highest risk first. */
export function buildAttendanceRiskRows(
  month: AttendanceTeamMonth,
  summaries = buildAttendanceStaffMonthlySummaries(month),
): AttendanceRiskRow[] {
  return month.staffMembers
    .map(({ id, displayName }) => {
      const summary = summaries.get(id)!;
      const [level, reason] = assess(summary);
      return {
        staffId: id,
        staffName: normalizeText(displayName) || 'Staff Member',
        level,
        label: LEVELS[level].label,
        reason,
        lateClockIns: summary.lateClockIns,
        missingClockOuts: summary.missingClockOuts,
        absences: summary.absentDays,
        unresolvedFollowUps: summary.unresolvedFollowUps,
        seriousIssueCount: summary.seriousIssueCount,
        completionRate: Number.parseInt(summary.completionRate, 10),
      };
    })
    .filter((row) => row.level !== 'good' || row.seriousIssueCount > 0)
    .sort(
      (one, other) =>
        LEVELS[other.level].weight - LEVELS[one.level].weight ||
        other.unresolvedFollowUps - one.unresolvedFollowUps ||
        other.absences - one.absences ||
        other.missingClockOuts - one.missingClockOuts ||
        other.lateClockIns - one.lateClockIns,
    );
}

function assess(month: AttendanceStaffMonthlySummary): [level: AttendanceRiskLevel, reason: string] {
  if (month.absentDays >= 2) {
    return month.unresolvedFollowUps > 0 || month.seriousIssueCount > 0
      ? ['critical', 'Multiple absences with unresolved follow-up or serious attendance issues.']
      : ['needs_follow_up', 'Repeated absences this month.'];
  }
  if (month.missingClockOuts >= 2) return ['needs_follow_up', 'Repeated missing clock-outs this month.'];
  if (month.unresolvedFollowUps > 0) return ['watch', 'Attendance follow-up is still unresolved.'];
  if (month.lateClockIns >= 3 || month.earlyClockOuts >= 2)
    return ['watch', 'Recurring timing issues need monitoring.'];
  return ['good', 'Stable attendance for the selected month.'];
}
