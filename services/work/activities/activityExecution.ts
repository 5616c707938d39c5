import { serverTimestamp } from 'firebase/firestore';
import type { ActivityGuard } from '@/services/work/activities/activityGuards';
import {
  buildAdminNotice,
  tellAdminsOfSubmission,
  tellStaff,
} from '@/services/work/activities/activityNotices';
import { readActivity } from '@/services/work/activities/activityReads';
import {
  buildExecutionHistoryEntry,
  isProjectScheduleTask,
  isStaffAssignedToTask,
  isTaskStartable,
  isTaskSubmittable,
  type ExecutionHistoryType,
  type ScheduleTask,
  type TaskAssignmentMode,
} from '@/services/work/activities/activityRecord';
import {
  changeActivity,
  notifyAssignedStaff,
  queueActivityAudit,
  queueActivityEmail,
  type ActivityStep,
} from '@/services/work/activities/activitySteps';
import { recalculateJobAndProjectCompletion } from '@/services/work/completionRecalculation';
import { isCorrectionPending } from '@/services/work/statusDerivation';
import { createAdminNotice } from '@/services/work/notices/noticeInbox';
import { readTexts } from '@/values/recordShape';
import { deleteStoredFile, uploadFile } from '@/session/files/uploads';
import { codeOf } from '@/session/errors';
import { readRecord } from '@/session/reads';
import { normalizeText, type OptionalText, textOrNull } from '@/values/text';

// An administrator hands an activity to staff, who start it, note how it goes and submit it for review.

export interface TaskAssignment {
  taskId: string;
  /** Without anybody, and without a team, the activity is nobody's again. */
  staffIds?: readonly string[] | null;
  /** In the order of the ids. */
  staffNames?: readonly string[] | null;
  staffId?: OptionalText;
  staffName?: OptionalText;
  teamId?: OptionalText;
  teamName?: OptionalText;
  teamLeadId?: OptionalText;
  teamLeadName?: OptionalText;
  assignmentMode?: TaskAssignmentMode | null;
  /** The administrator. */
  assignedBy: OptionalText;
  /** Whether staff must hand in evidence; stays as it is when absent. */
  reportRequired?: boolean;
  guard?: ActivityGuard;
}

/** Hands an activity to staff or a team, in whatever state its guard allows, and tells them. */
export async function assignStaffToTask(input: TaskAssignment): Promise<void> {
  const taskId = normalizeText(input.taskId);
  if (!taskId) throw new Error('taskId is required to assign staff.');
  const assignedBy = textOrNull(input.assignedBy);
  const assignment = readAssignment(input);
  const { assignedStaffIds: staffIds, assignedStaffName, assignedTeamId, assignedTeamName } = assignment;
  const isAssigned = staffIds.length > 0 || assignedTeamId !== null;
  const step = staffIds.length > 1 || assignedTeamId ? 'team_assignment' : 'staff_assignment';
  const assignee =
    assignedTeamName ?? (assignment.assignedStaffNames.join(', ') || assignedStaffName || 'assigned staff');

  const change: ActivityStep = {
    fields: {
      ...assignment,
      ...(input.reportRequired !== undefined && { reportRequired: input.reportRequired }),
      assignedStaffName: staffIds.length > 0 ? (assignedStaffName ?? 'Assigned Staff') : null,
      executionStatus: isAssigned ? 'assigned' : 'scheduled',
      completionApprovalStatus: null,
      assignedAt: isAssigned ? serverTimestamp() : null,
      assignedBy,
    },
    entry: buildExecutionHistoryEntry(
      step,
      'admin',
      assignedBy,
      isAssigned ? `Activity assigned to ${assignee}.` : 'Activity assignment cleared.',
    ),
  };
  const task = await changeActivity(taskId, () => change, input.guard);
  if (!isAssigned) return;

  // Assignments are in-house: what is told of them names the company, but neither its user nor the request.
  const inHouse = {
    ...task,
    companyId: task.companyId ?? task.clientId,
    clientId: null,
    requestId: null,
  };
  const title = task.title || 'An activity';
  const message = `${title} was assigned to ${assignee}.`;
  await createAdminNotice(
    buildAdminNotice(inHouse, { actionType: 'task_assigned', title: 'Activity Assigned', message }),
  );
  await notifyAssignedStaff(task, { staffIds, ...tellStaff(step, task) });
  queueActivityEmail(inHouse, {
    step: 'assignment',
    eventType: 'task_assigned',
    title: 'Activity Assigned',
    body: `${title} has been assigned internally for execution.`,
    payload: assignment,
    createdBy: assignedBy,
  });
  queueActivityAudit(task, { actionType: 'activity_assigned', actorUid: assignedBy, summary: message });
}

function readAssignment(input: TaskAssignment) {
  const givenIds = (input.staffIds ?? [input.staffId]).map(normalizeText);
  const givenNames = (input.staffNames ?? [input.staffName]).map(normalizeText);
  const staffIds = [...new Set(readTexts(givenIds))];
  const staffNames = [...new Set(readTexts(givenNames))];
  const teamId = textOrNull(input.teamId);

  const givenLead = normalizeText(input.teamLeadId);
  const lead = staffIds.includes(givenLead) ? givenLead : (staffIds[0] ?? null);
  // Names and ids stand side by side only as given: two people of one name leave one name.
  const leadName = textOrNull(input.teamLeadName) ?? textOrNull(givenNames[givenIds.indexOf(lead ?? '')]);
  return {
    assignedStaffId: staffIds[0] ?? null,
    assignedStaffName: staffNames[0] ?? textOrNull(input.staffName),
    assignedStaffIds: staffIds,
    assignedStaffNames: staffNames,
    assignedTeamId: teamId,
    assignedTeamName: textOrNull(input.teamName),
    teamLeadId: teamId && lead,
    teamLeadName: teamId && leadName,
    assignmentMode: input.assignmentMode ?? readMode(staffIds.length, teamId),
  };
}

function readMode(staffCount: number, teamId: string | null): TaskAssignmentMode | null {
  if (teamId) return 'team';
  if (staffCount > 1) return 'multi_staff';
  return staffCount === 1 ? 'individual' : null;
}

/** Staff only act on their own activities; one that names nobody is everybody's. */
function checkAssignee(task: ScheduleTask, staffId: string) {
  if (!isProjectScheduleTask(task)) throw new Error('Task not found.');
  if (!isStaffAssignedToTask(task, staffId)) {
    throw new Error('This task is assigned to another staff member.');
  }
}

/** A colleague or an administrator was quicker than the screen from which the step came. */
export class ActivityMovedOnError extends Error {
  constructor() {
    super('This activity has moved on meanwhile. Please check its current status.');
  }
}

function checkStep(task: ScheduleTask, staffId: string, isPossible: ActivityGuard) {
  checkAssignee(task, staffId);
  if (!isPossible(task)) throw new ActivityMovedOnError();
}

/**
 * Brings the project up to date after a step by staff. They may not write projects and work phases: then the next step
 * of an administrator does it.
 */
async function recalculateForStaff(task: ScheduleTask, log: { deferred: string; skipped: string }) {
  try {
    // A refused read is quiet, while a browser reports a refused transaction as an error of the page.
    if (task.projectId) await readRecord(`projects/${task.projectId}`);
    await recalculateJobAndProjectCompletion(task);
  } catch (error) {
    if (/(^|\/)permission-denied$/.test(codeOf(error))) console.info(log.deferred);
    else console.warn(log.skipped, error);
  }
}

export async function startAssignedTask(taskId: string, staffId: string): Promise<void> {
  const id = normalizeText(taskId);
  if (!id) throw new Error('taskId is required.');
  const startedBy = normalizeText(staffId);

  const task = await changeActivity(id, (stored) => {
    checkStep(stored, startedBy, isTaskStartable);
    return {
      fields: {
        executionStatus: 'in_progress',
        status: 'in_progress',
        startedAt: serverTimestamp(),
        startedBy,
      },
      entry: buildExecutionHistoryEntry(
        'staff_started',
        'staff',
        startedBy,
        'Staff started activity execution.',
      ),
    };
  });

  await recalculateForStaff(task, {
    deferred: 'Staff start hierarchy recalculation deferred until an admin update.',
    skipped: 'Staff start hierarchy recalculation skipped:',
  });
  queueActivityAudit(task, {
    actionType: 'activity_started',
    actorUid: startedBy,
    actorRole: 'staff',
    summary: `${task.title || 'Activity'} execution started.`,
  });
}

export async function addStaffProgressNote(input: {
  taskId: string;
  staffId: string;
  note: string;
  /** From `drawId`, once for each note: then a second try stores no second entry. */
  entryId?: string;
}): Promise<void> {
  const taskId = normalizeText(input.taskId);
  const staffId = normalizeText(input.staffId);
  const note = normalizeText(input.note);
  if (!taskId || !staffId) throw new Error('taskId and staffId are required to log a progress note.');
  if (!note) throw new Error('A progress note is required.');

  const task = await changeActivity(taskId, (stored) => {
    checkAssignee(stored, staffId);
    const entry = buildExecutionHistoryEntry('staff_progress_note', 'staff', staffId, note);
    return { fields: { latestUpdate: note }, entry: { ...entry, id: input.entryId ?? entry.id } };
  });

  queueActivityAudit(task, {
    actionType: 'activity_progress_note_added',
    actorUid: staffId,
    actorRole: 'staff',
    summary: note,
  });
}

/** A file that shows the work, picked on the device. */
export interface TaskEvidence {
  name: string;
  /** Its address on the device. */
  uri: string;
  mimeType?: string | null;
}

/** Its place in the storage and what the activity keeps of it. */
interface StoredEvidence {
  downloadURL: string;
  storagePath: string;
  name: string;
  mimeType: string | null;
}

async function uploadTaskEvidence(taskId: string, evidence: TaskEvidence): Promise<StoredEvidence> {
  const { name, uri, mimeType } = evidence;
  const { downloadURL, storagePath } = await uploadFile({
    folder: `task-completion-evidence/${taskId}`,
    name,
    fileUri: uri,
    mimeType,
    policy: 'task_evidence',
  });
  return { downloadURL, storagePath, name, mimeType: mimeType ?? null };
}

/** Hands finished work to the administrators. */
export async function submitTaskCompletionForReview(input: {
  taskId: string;
  staffId: string;
  notes?: OptionalText;
  evidence?: TaskEvidence | null;
}): Promise<void> {
  const taskId = normalizeText(input.taskId);
  const staffId = normalizeText(input.staffId);
  const notes = normalizeText(input.notes);
  if (!taskId || !staffId) {
    throw new Error('taskId and staffId are required to submit activity completion.');
  }
  // Before anything is uploaded that would be refused.
  checkStep(await readActivity(taskId), staffId, isTaskSubmittable);
  const upload = input.evidence ? await uploadTaskEvidence(taskId, input.evidence) : null;

  let task: ScheduleTask;
  try {
    task = await changeActivity(taskId, (stored) => {
      checkStep(stored, staffId, isTaskSubmittable);
      return buildSubmission(stored, { staffId, notes, upload });
    });
  } catch (error) {
    if (upload) await deleteStoredFile(upload.storagePath).catch(() => {});
    throw error;
  }

  await recalculateForStaff(task, {
    deferred: 'Staff submission hierarchy recalculation deferred until admin review.',
    skipped: 'Staff submission hierarchy recalculation skipped:',
  });
  const isCorrection = isCorrectionPending(task);
  const told = tellAdminsOfSubmission(task, isCorrection);
  await createAdminNotice(buildAdminNotice(task, told)).catch((error: unknown) =>
    console.warn('Staff submission admin notification skipped:', error),
  );
  const title = task.title || 'An activity';
  queueActivityEmail(task, {
    step: 'submission',
    eventType: 'task_submitted_for_review',
    title: told.title,
    body: `${title} ${isCorrection ? 'corrected work ' : ''}was submitted internally for admin review.`,
    payload: {
      staffCompletionNotes: notes,
      reportSubmitted: Boolean(upload ?? task.staffCompletionReportUrl),
      correctionStatus: isCorrection ? 'submitted_for_review' : null,
    },
    createdBy: staffId,
  });
  queueActivityAudit(task, {
    actionType: isCorrection ? 'activity_correction_submitted' : 'activity_submitted_for_review',
    actorUid: staffId,
    actorRole: 'staff',
    summary: notes || task.title || 'Activity submission',
  });
}

function buildSubmission(
  task: ScheduleTask,
  submission: { staffId: string; notes: string; upload: StoredEvidence | null },
): ActivityStep {
  const { staffId, notes, upload } = submission;
  const report = upload ?? {
    downloadURL: task.staffCompletionReportUrl,
    name: task.staffCompletionReportName,
    mimeType: task.staffCompletionReportType,
    storagePath: task.staffCompletionReportStoragePath,
  };
  if (task.reportRequired && !report.downloadURL) {
    throw new Error('This task requires a report or evidence upload before submission.');
  }
  const isCorrection = isCorrectionPending(task);
  const latestUpdate = isCorrection
    ? 'Staff submitted corrected work for admin review.'
    : 'Staff submitted this activity for admin completion review.';
  return {
    fields: {
      executionStatus: 'submitted_for_review',
      status: 'in_progress',
      completionApprovalStatus: 'pending',
      correctionStatus: isCorrection ? 'submitted_for_review' : task.correctionStatus,
      reportSubmitted: Boolean(report.downloadURL),
      staffCompletionSubmittedAt: serverTimestamp(),
      staffCompletionSubmittedBy: staffId,
      staffCompletionNotes: notes,
      staffCompletionReportUrl: report.downloadURL,
      staffCompletionReportName: report.name,
      staffCompletionReportType: report.mimeType,
      staffCompletionReportStoragePath: report.storagePath,
      staffCompletionEvidenceVisibility: 'internal_only',
      completedAt: null,
      completionSource: null,
      latestUpdate,
    },
    entry: buildExecutionHistoryEntry(
      nameSubmission(task, isCorrection),
      'staff',
      staffId,
      notes || (isCorrection ? latestUpdate : 'Staff submitted completion for admin review.'),
      report.name,
      report.downloadURL,
    ),
  };
}

function nameSubmission(task: ScheduleTask, isCorrection: boolean): ExecutionHistoryType {
  if (isCorrection) return 'staff_correction_submission';
  return task.staffCompletionSubmittedAt ? 'staff_resubmission' : 'staff_submission';
}
