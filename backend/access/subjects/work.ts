import { adminMay } from '@/backend/access/administrators';
import { isSelf, isStaff } from '@/backend/access/callers';
import { changesOnly, type FieldKinds, fieldsOf, onlyAdds } from '@/backend/access/fields';
import { namesFile } from '@/backend/access/mentions';
import { asksForOwn, isOwnRecord } from '@/backend/access/ownership';
import type {
  FileContext,
  FileRuleTable,
  QueryFacts,
  RecordRuleTable,
  RuleContext,
} from '@/backend/access/rules';
import { isNew, isServerTime } from '@/backend/access/serverTime';
import type { Fields } from '@/backend/records';
import { isAllowedUpload } from '@/records/files/uploadPolicy';
import {
  type ExecutionHistoryEntry,
  findOpenSubmission,
  isStaffAssignedToTask,
  isTaskStartable,
  isTaskSubmittable,
} from '@/services/work/activities/activityRecord';
import type {
  buildCompletion,
  buildStart,
  buildSubmission,
} from '@/services/work/activities/executionChanges';
import { isCorrectionPending } from '@/services/work/statusDerivation';
import { readFields } from '@/values/recordShape';
import { normalizeText } from '@/values/text';

/** What every step of an activity writes. */
const NOTE_FIELDS: FieldKinds = { latestUpdate: 'text', executionHistory: 'entries', updatedAt: 'time' };

const START_FIELDS: FieldKinds = {
  ...NOTE_FIELDS,
  ...fieldsOf<ReturnType<typeof buildStart>['fields']>({
    executionStatus: 'text',
    status: 'text',
    startedAt: 'time',
    startedBy: 'text',
  }),
};

/** What staff say and show of finished work. */
const COMPLETION_FIELDS = fieldsOf<ReturnType<typeof buildCompletion>>({
  reportSubmitted: 'flag',
  staffCompletionSubmittedAt: 'time',
  staffCompletionNotes: 'text',
  staffCompletionReportUrl: 'text',
  staffCompletionReportName: 'text',
  staffCompletionReportType: 'text',
  staffCompletionReportStoragePath: 'text',
});

/** What is handed in goes to review with every change: what was approved stays as it was seen. */
const SUBMISSION_FIELDS: FieldKinds = {
  ...NOTE_FIELDS,
  ...COMPLETION_FIELDS,
  ...fieldsOf<
    Omit<
      ReturnType<typeof buildSubmission>['fields'],
      'latestUpdate' | keyof ReturnType<typeof buildCompletion>
    >
  >({
    executionStatus: 'text',
    status: 'text',
    completionApprovalStatus: 'text',
    correctionStatus: 'text',
    staffCompletionSubmittedBy: 'text',
    staffCompletionEvidenceVisibility: 'text',
    completedAt: 'time',
    completionSource: 'text',
  }),
};

const HISTORY_ENTRY = fieldsOf<ExecutionHistoryEntry>({
  actorId: 'text',
  actorRole: 'text',
  createdAt: 'time',
  id: 'text',
  notes: 'text',
  reportName: 'text',
  reportUrl: 'text',
  type: 'text',
});

export const WORK_RULES: RecordRuleTable = {
  'project_schedules/{taskId}': {
    // Staff see every activity, also those of others.
    get: (context, task) =>
      adminMay.work.get(context) || isStaff(context) || (task !== null && isOwnRecord(context, task.data)),
    list: (context, query) =>
      adminMay.work.list(context) || asksForOwn(context, query) || asksForAssigned(context, query),
    create: adminMay.work.create,
    update: (context, next, previous) => adminMay.work.write(context) || mayExecute(context, next, previous),
    delete: adminMay.work.write,
  },

  // Clients read these through a server function, which leaves out the internal reports. Staff are refused: what they
  // change is counted at the next step of an administrator.
  'projects/{projectId}/jobs/{jobId}': {
    get: adminMay.work.get,
    list: adminMay.work.list,
    create: adminMay.work.create,
    update: adminMay.work.write,
    delete: adminMay.work.write,
  },
};

export const WORK_FILE_RULES: FileRuleTable = {
  'task-completion-evidence/{taskId}/{name}': {
    read: (context) => adminMay.evidenceFiles.get(context) || carriesOut(context),
    upload: (context, file) => isAllowedUpload('task_evidence', file) && mayChangeEvidence(context),
    delete: mayChangeEvidence,
  },
};

/** Whether the activity of a file is the caller's to carry out. */
function carriesOut(context: RuleContext): boolean {
  const task = context.records.get(`project_schedules/${context.ids.taskId}`);
  return task !== null && isStaff(context) && isStaffAssignedToTask(task.data, context.caller?.uid);
}

/** Evidence that a submission names is there to stay: an upload is taken back when its submission can't be stored. */
function mayChangeEvidence(context: FileContext): boolean {
  const { path, records, ids, caller } = context;
  return (
    carriesOut(context) &&
    ![
      records.get(`project_schedules/${ids.taskId}`),
      // He may have handed it in with another activity.
      ...records.list('project_schedules', { staffCompletionSubmittedBy: caller?.uid }),
    ].some((task) => namesFile(task?.data, path))
  );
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

/** Staff note, start and submit their activities. They never approve them, nor take finished work back. */
function mayExecute(context: RuleContext, next: Fields, previous: Fields): boolean {
  return (
    isStaff(context) &&
    isStaffAssignedToTask(previous, context.caller?.uid) &&
    (takesStep(context, next, previous) || correctsSubmission(context, next, previous))
  );
}

function takesStep(context: RuleContext, next: Fields, previous: Fields): boolean {
  return (
    (changesOnly(next, previous, NOTE_FIELDS) || isStart(next, previous) || isSubmission(next, previous)) &&
    signsOwnSteps(context, next, previous)
  );
}

function isStart(next: Fields, previous: Fields): boolean {
  return (
    isTaskStartable(previous) &&
    changesOnly(next, previous, START_FIELDS) &&
    next.executionStatus === 'in_progress' &&
    next.status === 'in_progress'
  );
}

function isSubmission(next: Fields, previous: Fields): boolean {
  const correction = isCorrectionPending(previous) ? 'submitted_for_review' : previous.correctionStatus;
  return (
    isTaskSubmittable(previous) &&
    changesOnly(next, previous, SUBMISSION_FIELDS) &&
    next.executionStatus === 'submitted_for_review' &&
    next.status === 'in_progress' &&
    next.completionApprovalStatus === 'pending' &&
    normalizeText(next.correctionStatus) === normalizeText(correction) &&
    !next.completedAt &&
    !next.completionSource &&
    // An administrator shows it to the client, with his approval.
    next.staffCompletionEvidenceVisibility === 'internal_only'
  );
}

/**
 * Whoever has submitted the work may correct himself until administrators decide about it. The history then tells of the
 * same submission in other words. Its new time keeps an administrator from approving what his page doesn't show yet.
 */
function correctsSubmission(context: RuleContext, next: Fields, previous: Fields): boolean {
  const submission = findOpenSubmission(previous);
  const [before, after] = [readHistory(previous), readHistory(next)];
  const stored = before.find(({ id }) => id === submission?.id);
  return (
    stored !== undefined &&
    isSelf(context, stored.actorId) &&
    changesOnly(next, previous, { ...COMPLETION_FIELDS, executionHistory: 'entries', updatedAt: 'time' }) &&
    isServerTime(context, next.staffCompletionSubmittedAt) &&
    after.length === before.length &&
    onlyAdds(
      after,
      before.filter((entry) => entry !== stored),
      HISTORY_ENTRY,
      (entry) =>
        changesOnly(entry, stored, { id: 'text', notes: 'text', reportName: 'text', reportUrl: 'text' }),
    )
  );
}

function readHistory({ executionHistory }: Fields): Fields[] {
  return Array.isArray(executionHistory) ? executionHistory.map(readFields) : [];
}

function signsOwnSteps(context: RuleContext, next: Fields, previous: Fields): boolean {
  return (
    onlyAdds(
      next.executionHistory,
      previous.executionHistory,
      HISTORY_ENTRY,
      ({ type, actorRole, actorId, createdAt }) =>
        String(type).startsWith('staff_') &&
        actorRole === 'staff' &&
        isSelf(context, actorId) &&
        isNew(context, createdAt),
    ) &&
    ['startedBy', 'staffCompletionSubmittedBy'].every(
      (field) => next[field] === previous[field] || isSelf(context, next[field]),
    )
  );
}
