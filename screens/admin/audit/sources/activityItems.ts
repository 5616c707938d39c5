import type { Row } from '@/records/storedRecords';
import { type AppAuditFeedItem, findLatestTime, routeTo } from '@/screens/admin/audit/auditItem';
import {
  getTaskExecutionStatus,
  isOfficiallyCompleted,
  isProjectScheduleTask,
} from '@/services/work/activities/activityRecord';
import { countsAsOverdue } from '@/services/work/activities/overdueSeverity';
import { isOverrideCompletion } from '@/services/work/activities/reviewChanges';
import { firstText, normalizeText } from '@/values/text';

interface Exception {
  counted: 'inReview' | 'overdue' | 'corrections' | 'overrides';
  holds: (task: Row<'project_schedules'>, now: Date) => boolean;
  /** The kind of the feed item, for each tab that lists it. */
  kinds: { staff?: string; admin: string };
  describe: (task: Row<'project_schedules'>) => string;
  tone: AppAuditFeedItem['tone'];
}

/** An activity can be more than one of these. */
const EXCEPTIONS: readonly Exception[] = [
  {
    counted: 'inReview',
    holds: (task) => getTaskExecutionStatus(task) === 'submitted_for_review',
    kinds: { staff: 'staff-review', admin: 'admin-review' },
    describe: () => 'Submitted for admin review',
    tone: 'info',
  },
  {
    counted: 'overdue',
    holds: countsAsOverdue,
    kinds: { staff: 'staff-overdue', admin: 'admin-overdue' },
    describe: () => 'Overdue activity needs attention',
    tone: 'danger',
  },
  {
    counted: 'corrections',
    holds: (task) => firstText(task.correctionStatus, task.changeOrderStatus).toLowerCase() === 'open',
    kinds: { staff: 'staff-correction', admin: 'admin-correction' },
    describe: (task) => firstText(task.correctionReason, 'Correction path is open'),
    tone: 'warning',
  },
  {
    counted: 'overrides',
    holds: (task) => isOfficiallyCompleted(task) && isOverrideCompletion(task),
    kinds: { admin: 'override' },
    describe: (task) => firstText(task.statusOverrideReason, 'Emergency override recorded'),
    tone: 'danger',
  },
];

export function auditActivities(schedules: readonly Row<'project_schedules'>[], now: Date) {
  const counts = { inReview: 0, overdue: 0, corrections: 0, overrides: 0 };
  const staff: AppAuditFeedItem[] = [];
  const admin: AppAuditFeedItem[] = [];
  for (const task of schedules.filter(isProjectScheduleTask)) {
    for (const { counted, holds, kinds, describe, tone } of EXCEPTIONS) {
      if (!holds(task, now)) continue;
      counts[counted] += 1;
      const item = { ...describeActivity(task), subtitle: describe(task), tone };
      if (kinds.staff) staff.push({ ...item, id: `${kinds.staff}-${task.id}`, tab: 'staff' });
      admin.push({ ...item, id: `${kinds.admin}-${task.id}`, tab: 'admin' });
    }
  }
  return { counts, staff, admin };
}

function describeActivity(task: Row<'project_schedules'>) {
  const place = (['projectId', 'jobId'] as const)
    .filter((link) => normalizeText(task[link]))
    .map((link) => `${link}=${encodeURIComponent(normalizeText(task[link]))}`)
    .join('&');
  return {
    title: firstText(task.title, 'Activity'),
    meta: firstText(task.assignedStaffName, task.jobTitle, task.projectTitle, 'Activity'),
    route: routeTo('task-details', task.id) + (place && `?${place}`),
    staffName: normalizeText(task.assignedStaffName),
    occurredAt: findLatestTime(task.updatedAt, task.createdAt),
  };
}
