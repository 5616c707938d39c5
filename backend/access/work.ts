import { isDeepStrictEqual } from 'node:util';
import { asksForOwn, changesOnly, isAdmin, isOwnRecord, isStaff } from '@/backend/access/callers';
import type { QueryFacts, RecordRuleTable, RuleContext } from '@/backend/access/rules';
import type { Fields } from '@/backend/records';
import { isOfficiallyCompleted, isStaffAssignedToTask } from '@/services/work/activityRecord';
import { getApprovalStatus, getExecutionStatus } from '@/services/work/statusDerivation';

/** What starting, noting and submitting write. */
const EXECUTION_FIELDS = [
  'executionStatus',
  'status',
  'startedAt',
  'startedBy',
  'latestUpdate',
  'completionApprovalStatus',
  'correctionStatus',
  'reportSubmitted',
  'staffCompletionSubmittedAt',
  'staffCompletionSubmittedBy',
  'staffCompletionNotes',
  'staffCompletionReportUrl',
  'staffCompletionReportName',
  'staffCompletionReportType',
  'staffCompletionReportStoragePath',
  'staffCompletionEvidenceVisibility',
  'completedAt',
  'completionSource',
  'executionHistory',
  'updatedAt',
];

export const WORK_RULES: RecordRuleTable = {
  'project_schedules/{taskId}': {
    // Staff see every activity, also those of others.
    get: (context, task) =>
      isAdmin(context) || isStaff(context) || (task !== null && isOwnRecord(context, task.data)),
    list: (context, query) =>
      isAdmin(context) || asksForOwn(context, query) || asksForAssigned(context, query),
    create: (context) => isAdmin(context),
    update: (context, next, previous) => isAdmin(context) || mayExecute(context, next, previous),
    delete: (context) => isAdmin(context),
  },

  // Staff are refused: what they change is counted at the next step of an administrator.
  'projects/{projectId}/jobs/{jobId}': {
    get: mayFollow,
    list: mayFollow,
    create: (context) => isAdmin(context),
    update: (context) => isAdmin(context),
    delete: (context) => isAdmin(context),
  },
};

function mayFollow(context: RuleContext): boolean {
  if (isAdmin(context)) return true;
  const project = context.records.get(`projects/${context.ids.projectId}`);
  return project !== null && isOwnRecord(context, project.data);
}

/** Staff list the activities that name them or a team of theirs. */
function asksForAssigned(context: RuleContext, { equals, contains, group }: QueryFacts): boolean {
  const { caller, records } = context;
  if (!caller || group || !isStaff(context)) return false;
  const team =
    typeof equals.assignedTeamId === 'string' ? records.get(`staff_teams/${equals.assignedTeamId}`) : null;
  return (
    equals.assignedStaffId === caller.uid ||
    contains.assignedStaffIds === caller.uid ||
    (Array.isArray(team?.data.staffIds) && team.data.staffIds.includes(caller.uid))
  );
}

/** Whatever makes an activity count as complete, now or once a correction is through. */
const APPROVALS: ((task: Fields) => boolean)[] = [
  (task) => getApprovalStatus(task) === 'approved',
  (task) => getExecutionStatus(task) === 'approved_completed',
  isOfficiallyCompleted,
];

/** Staff carry their activities out, but never approve them. */
function mayExecute(context: RuleContext, next: Fields, previous: Fields): boolean {
  return (
    isStaff(context) &&
    isStaffAssignedToTask(previous, context.caller?.uid) &&
    changesOnly(next, previous, EXECUTION_FIELDS) &&
    APPROVALS.every((isApproved) => isApproved(previous) || !isApproved(next)) &&
    keepsHistory(next.executionHistory, previous.executionHistory)
  );
}

function keepsHistory(next: unknown, previous: unknown): boolean {
  const entries = Array.isArray(previous) ? previous : [];
  return (
    entries.length === 0 || (Array.isArray(next) && isDeepStrictEqual(next.slice(0, entries.length), entries))
  );
}
