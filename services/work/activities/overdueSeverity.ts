import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import { getTaskPrimaryDate } from '@/services/work/activities/activitySchedule';
import { deriveOperationalTaskStatus, isCorrectionPending } from '@/services/work/statusDerivation';
import { countOf } from '@/values/counts';
import { readTexts } from '@/values/recordShape';
import { daysFromNow } from '@/values/storedTimes';
import { normalizeText, normalizeWord } from '@/values/text';

// How late an activity is, how serious that is, and who is responsible for it.

type OverdueSeverityLevel = 'none' | 'low' | 'medium' | 'high' | 'critical';

export interface OverdueAssessment {
  /** Late and not completed. */
  isOverdue: boolean;
  severity: OverdueSeverityLevel;
  daysOverdue: number;
  /** "On Track" or "HIGH overdue". */
  label: string;
  detail: string;
  tone: 'neutral' | 'warning' | 'danger';
  accountableLabel: string;
}

/** An activity stays overdue while its submission awaits review. */
export function deriveOverdueSeverity(task: ScheduleTaskLike, now = new Date()): OverdueAssessment {
  const accountableLabel = getTaskAccountableLabel(task);
  const days = Math.max(0, -(daysFromNow(getTaskPrimaryDate(task), now) ?? 0));
  if (days === 0 || isSettled(task, now)) {
    return {
      isOverdue: false,
      severity: 'none',
      daysOverdue: 0,
      label: 'On Track',
      detail: 'No overdue accountability action is currently required.',
      tone: 'neutral',
      accountableLabel,
    };
  }
  const correctionPending = isCorrectionPending(task);
  const showsProgress = normalizeText(task.latestUpdate) !== '' || Boolean(task.staffCompletionSubmittedAt);
  const severity = grade(days, correctionPending, showsProgress);
  return {
    isOverdue: true,
    severity,
    daysOverdue: days,
    label: `${severity.toUpperCase()} overdue`,
    detail: `${countOf(days, 'day')} ${describe(task, correctionPending)}.`,
    tone: severity === 'high' || severity === 'critical' ? 'danger' : 'warning',
    accountableLabel,
  };
}

function isSettled(task: ScheduleTaskLike, now: Date): boolean {
  return (
    normalizeWord(task.executionStatus) === 'approved_completed' ||
    normalizeWord(task.completionApprovalStatus) === 'approved' ||
    deriveOperationalTaskStatus(task, { now }) === 'completed'
  );
}

function grade(days: number, correctionPending: boolean, showsProgress: boolean) {
  if (days >= 10 || (correctionPending && days >= 3) || (!showsProgress && days >= 7)) return 'critical';
  if (days >= 5 || correctionPending) return 'high';
  return days >= 2 ? 'medium' : 'low';
}

function describe(task: ScheduleTaskLike, correctionPending: boolean): string {
  if (normalizeWord(task.executionStatus) === 'submitted_for_review')
    return 'submitted for review but overdue';
  return correctionPending ? 'overdue with correction open' : 'overdue';
}

/** The team, its lead, or the staff who are responsible for an activity. */
export function getTaskAccountableLabel(task: ScheduleTaskLike): string {
  const team = normalizeText(task.assignedTeamName);
  const lead = normalizeText(task.teamLeadName);
  if (team && lead) return `${team}, lead: ${lead}`;
  if (team || lead) return team || `Team lead: ${lead}`;
  const names = readTexts(task.assignedStaffNames);
  if (names.length > 1) return names.join(', ');
  return normalizeText(task.assignedStaffName) || names[0] || 'Unassigned';
}

/** Whether the administrators' counts include it as overdue: whenever that is what its own badge says. */
export function countsAsOverdue(task: ScheduleTaskLike, now = new Date()): boolean {
  return deriveOperationalTaskStatus(task, { now }) === 'overdue';
}
