import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import { getAttendanceIssueTypeLabel } from '@/services/staff/attendance/dayStatus';
import {
  type AttendanceFollowUpStatus,
  getAttendanceFollowUpStatus,
  getAttendanceFollowUpStatusLabel,
} from '@/services/staff/followUps/followUpStatus';
import type { AttendancePolicy } from '@/services/staff/policy/attendancePolicy';
import { sortByTouchTime } from '@/services/staff/touchTimes';

/** A day about which an administrator has asked. */
export interface FollowUp extends AttendanceRecord {
  followUpStatus: AttendanceFollowUpStatus;
  issueLabel: string;
  explanationStatusLabel: string;
  /** What the administrator still wants to know, while more details are asked for. */
  furtherQuestion: string | null;
  /** That the day is excused, and why. */
  excuse: string | null;
}

/** One for each day, the last changed first. */
export function toFollowUps(records: readonly AttendanceRecord[], policy: AttendancePolicy): FollowUp[] {
  const byDay = new Map<string, FollowUp>();
  for (const record of sortByTouchTime([...records])) {
    const followUpStatus = getAttendanceFollowUpStatus(record);
    const day = record.dayKey ?? record.id;
    if (followUpStatus === 'none' || byDay.has(day)) continue;
    byDay.set(day, {
      ...record,
      followUpStatus,
      issueLabel: getAttendanceIssueTypeLabel(record, null, policy),
      explanationStatusLabel: getAttendanceFollowUpStatusLabel(followUpStatus),
      furtherQuestion: followUpStatus === 'rejected' ? record.adminResolutionNote : null,
      excuse: describeExcuse(record),
    });
  }
  return [...byDay.values()];
}

/** Without a reason of its own the excuse holds his explanation, which stands beside it. */
function describeExcuse({ excused, excusedReason, staffExplanation }: AttendanceRecord): string | null {
  if (!excused) return null;
  const reason = excusedReason === staffExplanation ? null : excusedReason;
  return reason ? `Tavrel has excused this day: ${reason}` : 'Tavrel has excused this day.';
}

/** The follow-up that was opened, as it is now. */
export function findOpened(followUps: readonly FollowUp[] | undefined, opened: FollowUp | undefined) {
  return followUps?.find(({ id }) => id === opened?.id) ?? opened;
}

/** A screen's data with the given day in place of its earlier version. */
export function withExplainedDay<Data extends { followUps: FollowUp[]; policy: AttendancePolicy }>(
  data: Data,
  day: AttendanceRecord,
): Data {
  const others = data.followUps.filter(({ id }) => id !== day.id);
  return { ...data, followUps: toFollowUps([day, ...others], data.policy) };
}
