import { doc, query, serverTimestamp, where, type DocumentReference } from 'firebase/firestore';
import type { ScheduleTaskLike } from '@/services/work/activities/activityRecord';
import type { JobLike } from '@/services/work/phases/workPhaseRecord';
import { sortByRank } from '@/services/work/planOrder';
import { recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import type { Row } from '@/session/storedRecords';
import { stripUndefined } from '@/session/stripUndefined';
import { commitInBatches } from '@/session/writes';
import { toJsDate } from '@/values/calendarDays';
import { readTexts, toNumber } from '@/values/recordShape';
import { normalizeText, textOrNull } from '@/values/text';

// A renewal can begin with copies of the work phases and activities of the cycle before, none of them started. Each copy
// names its original, so that copying can be repeated after a failure without making anything twice.

const RECURRING_JOB_TEMPLATE_FIELDS = [
  'category',
  'type',
  'jobType',
  'estimatedDuration',
  'plannedSequence',
  'sequenceNumber',
  'planPhase',
  'templateId',
  'templateName',
  'instructions',
] as const satisfies (keyof JobLike)[];

const RECURRING_ACTIVITY_TEMPLATE_FIELDS = [
  'description',
  'category',
  'taskType',
  'activityType',
  'estimatedDuration',
  'location',
  'instructions',
  'sortOrder',
  'schedulePattern',
  'scheduleType',
  'scheduledTime',
] as const satisfies (keyof ScheduleTaskLike)[];

/** The fields of an activity that nobody has worked on yet. */
const UNSTARTED: ScheduleTaskLike = {
  status: 'scheduled',
  reportSubmitted: false,
  completionApprovalStatus: null,
  staffCompletionSubmittedAt: null,
  staffCompletionSubmittedBy: null,
  staffCompletionNotes: null,
  staffCompletionReportUrl: null,
  staffCompletionReportName: null,
  staffCompletionReportType: null,
  staffCompletionReportStoragePath: null,
  adminCompletionReviewedAt: null,
  adminCompletionReviewedBy: null,
  adminCompletionReviewNotes: null,
  revisionRequestedAt: null,
  completionSource: null,
  executionHistory: [],
  correctionStatus: null,
  changeOrderStatus: null,
  correctionReason: null,
  correctionRequestedAt: null,
  correctionRequestedBy: null,
  correctionResolutionNotes: null,
  correctionResolvedAt: null,
  correctionResolvedBy: null,
  staffCompletionEvidenceVisibility: null,
  approvedTaskReportUrl: null,
  approvedTaskReportName: null,
  approvedTaskReportType: null,
  approvedTaskReportVisibility: null,
  approvedTaskReportApprovedAt: null,
  completedAt: null,
  manualStatusOverride: false,
  statusOverrideReason: '',
  targetCompletionDate: null,
  scopeSummary: null,
  executionPlan: null,
  estimatedCost: null,
};

const WARNINGS = {
  incomplete:
    'Project Task and Activity template copying was skipped because project references were incomplete.',
  empty: 'The source project does not have any saved Project Task or Activity template data to copy.',
  nobodyToAssign:
    'Assignments were saved for this recurring plan, but there were no copied Activities available to receive them.',
  unassigned:
    'Some copied Activities started unassigned because the source activity did not have a reusable staff or team assignment.',
};

/** Records in one batch. */
const BATCH_SIZE = 350;

/** Ids, names and dates just as they are stored, or nothing where they are missing. */
export interface TemplateCopying {
  sourceProjectId: unknown;
  targetProjectId: unknown;
  targetCompanyId: unknown;
  targetClientId: unknown;
  targetRequestId?: unknown;
  targetProjectTitle: unknown;
  /** The project that the copies name as their source, if it isn't the one they are copied from. */
  sourceRecurringProjectId?: unknown;
  recurringCycleLabel: unknown;
  /** All activities are planned for this day. */
  scheduledDate: unknown;
  /** Whether the activities keep their staff or team. */
  assignSameStaff: boolean;
}

export interface TemplateCopyResult {
  copiedJobCount: number;
  copiedActivityCount: number;
  /** What an administrator should look at, in sentences. */
  warningMessage: string | null;
}

/**
 * Copies the work phases and activities of one project into another, without those that it already has. Fails when they
 * can't be read or stored; what was stored until then stays.
 */
export async function copyRecurringProjectTemplate(copying: TemplateCopying): Promise<TemplateCopyResult> {
  const sourceId = normalizeText(copying.sourceProjectId);
  const targetId = normalizeText(copying.targetProjectId);
  if (!sourceId || !targetId) return nothingCopied(WARNINGS.incomplete);
  const [source, target] = await Promise.all([readTemplate(sourceId), readTemplate(targetId)]);
  if (source.jobs.length + source.activities.length === 0) return nothingCopied(WARNINGS.empty);

  const jobs = sortTemplateRows(source.jobs);
  const copyIds = new Map(target.jobs.map((job) => [normalizeText(job.copiedFromJobId), job.id]));
  const newJobs = jobs.flatMap((job, index) => {
    if (copyIds.has(job.id)) return [];
    const reference = doc(recordsIn(`projects/${targetId}/jobs`));
    copyIds.set(job.id, reference.id);
    return [{ reference, fields: buildJobCopy(job, index + 1, copying) }];
  });
  await commitTemplateBatch(newJobs);

  const copiedTasks = new Set(target.activities.map((task) => normalizeText(task.copiedFromTaskId)));
  const missing = sortTemplateRows(source.activities).filter((task) => !copiedTasks.has(task.id));
  const newActivities = missing.flatMap((task) => {
    const job = jobs.find(({ id }) => id === normalizeText(task.jobId));
    if (!job) return [];
    const reference = doc(recordsIn('project_schedules'));
    return [{ reference, fields: buildActivityCopy(task, job, copyIds.get(job.id), copying) }];
  });
  await commitTemplateBatch(newActivities);

  const unlinkedCount = missing.length - newActivities.length;
  const isUnassigned = newActivities.some(({ fields }) => fields.executionStatus !== 'assigned');
  const warnings = [
    unlinkedCount > 0 &&
      `${unlinkedCount} Activities could not be copied because their source Project Task link was missing.`,
    copying.assignSameStaff && newActivities.length === 0 && WARNINGS.nobodyToAssign,
    copying.assignSameStaff && isUnassigned && WARNINGS.unassigned,
  ];
  return {
    copiedJobCount: newJobs.length,
    copiedActivityCount: newActivities.length,
    warningMessage: warnings.filter(Boolean).join(' ') || null,
  };
}

export function nothingCopied(warningMessage: string | null = null): TemplateCopyResult {
  return { copiedJobCount: 0, copiedActivityCount: 0, warningMessage };
}

/** How much there is to copy in a project. */
export async function getRecurringProjectTemplateCounts(
  projectId: unknown,
): Promise<{ jobCount: number; activityCount: number }> {
  const id = normalizeText(projectId);
  if (!id) return { jobCount: 0, activityCount: 0 };
  const { jobs, activities } = await readTemplate(id);
  return { jobCount: jobs.length, activityCount: activities.length };
}

async function readTemplate(projectId: string) {
  const [jobs, activities] = await Promise.all([
    readRecords(recordsIn(`projects/${projectId}/jobs`)),
    readRecords(query(recordsIn('project_schedules'), where('projectId', '==', projectId))),
  ]);
  return { jobs, activities };
}

function sortTemplateRows<Stored extends JobLike | ScheduleTaskLike>(rows: readonly Stored[]): Stored[] {
  return sortByRank(rows, (row) => toNumber(row.sortOrder) ?? Infinity);
}

function buildJobCopy(job: Row<'projects/jobs'>, position: number, copying: TemplateCopying): JobLike {
  return {
    projectId: normalizeText(copying.targetProjectId),
    title: getJobTitle(job),
    description: textOrNull(job.description),
    status: 'pending',
    sortOrder: toNumber(job.sortOrder) ?? position,
    ...pick(job, RECURRING_JOB_TEMPLATE_FIELDS),
    copiedFromJobId: job.id,
    ...describeOrigin(copying),
  };
}

function buildActivityCopy(
  task: Row<'project_schedules'>,
  job: Row<'projects/jobs'>,
  jobId: unknown,
  copying: TemplateCopying,
): ScheduleTaskLike {
  const scheduledDate = toJsDate(copying.scheduledDate);
  const { hasAssignment, ...assignment } = buildRecurringAssignmentFields(task, copying.assignSameStaff);
  return {
    companyId: textOrNull(copying.targetCompanyId) ?? textOrNull(task.companyId),
    clientId: textOrNull(copying.targetClientId) ?? textOrNull(task.clientId),
    requestId: textOrNull(copying.targetRequestId),
    projectId: normalizeText(copying.targetProjectId),
    jobId,
    projectTitle: normalizeText(copying.targetProjectTitle) || 'Project',
    jobTitle: getJobTitle(job),
    title: normalizeText(task.title) || 'Activity',
    ...pick(task, RECURRING_ACTIVITY_TEMPLATE_FIELDS),
    notes: textOrNull(task.notes) ?? textOrNull(task.description),
    scheduledDate,
    scheduledFor: scheduledDate,
    reportRequired: task.reportRequired === true,
    ...UNSTARTED,
    executionStatus: hasAssignment ? 'assigned' : 'scheduled',
    ...assignment,
    copiedFromTaskId: task.id,
    copiedFromJobId: job.id,
    ...describeOrigin(copying),
  };
}

function getJobTitle(job: Row<'projects/jobs'>): string {
  return normalizeText(job.title) || 'Project Task';
}

/** What marks a work phase or an activity as a copy. */
function describeOrigin(copying: TemplateCopying) {
  return {
    sourceRecurringProjectId:
      textOrNull(copying.sourceRecurringProjectId) ?? normalizeText(copying.sourceProjectId),
    recurringCycleLabel: textOrNull(copying.recurringCycleLabel),
    isRecurringCycleTemplateCopy: true,
    createdAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  };
}

/** Who is assigned to the copy of an activity: the same staff or team, or nobody. */
function buildRecurringAssignmentFields(task: ScheduleTaskLike, keepsAssignment: boolean) {
  const source = keepsAssignment ? task : {};
  const staffId = textOrNull(source.assignedStaffId);
  const staffName = textOrNull(source.assignedStaffName);
  const ids = readTexts(source.assignedStaffIds);
  const names = readTexts(source.assignedStaffNames);
  const teamId = textOrNull(source.assignedTeamId) ?? textOrNull(source.teamId);
  const teamName = textOrNull(source.assignedTeamName) ?? textOrNull(source.teamName);
  return {
    hasAssignment: Boolean(teamId || teamName || staffId || ids.length > 0),
    assignedStaffId: staffId,
    assignedStaffName: staffName,
    assignedStaffIds: ids.length === 0 && staffId ? [staffId] : ids,
    assignedStaffNames: names.length === 0 && staffName ? [staffName] : names,
    assignedTeamId: teamId,
    assignedTeamName: teamName,
    teamId,
    teamName,
    teamLeadId: textOrNull(source.teamLeadId),
    teamLeadName: textOrNull(source.teamLeadName),
    assignmentMode: textOrNull(source.assignmentMode),
  };
}

/** Those of the fields that the row has, even if they are empty. */
function pick<Field extends string>(row: { [Name in Field]?: unknown }, fields: readonly Field[]) {
  return Object.fromEntries(fields.filter((field) => field in row).map((field) => [field, row[field]]));
}

function commitTemplateBatch(records: { reference: DocumentReference; fields: object }[]) {
  return commitInBatches(records, BATCH_SIZE, (batch, { reference, fields }) =>
    batch.set(reference, stripUndefined(fields)),
  );
}
