import { doc, serverTimestamp } from 'firebase/firestore';
import { uploadClientDocument } from '@/services/commercial/documents/clientDocuments';
import { isOfficiallyCompleted } from '@/services/work/activities/activityRecord';
import {
  getProjectJobs,
  getProjectTasks,
  recalculateProjectHierarchyCompletion,
} from '@/services/work/completionRecalculation';
import { notifyProjectCompleted } from '@/services/work/notices/projectNotices';
import { getTasksForJob } from '@/services/work/planOrder';
import { deriveOperationalJobStatus } from '@/services/work/statusDerivation';
import { queueAppAuditEvent } from '@/session/auditEvents';
import { auth, db } from '@/session/backend';
import { markIn } from '@/session/marks';
import { firstText, normalizeText, type OptionalText, textOrNull } from '@/values/text';
import { changeRecords, commitWrites } from '@/session/writes';

// An administrator hands over the final deliverable, and with it the project is done.

export interface CloseOut {
  projectId: string;
  clientId: string;
  companyId?: OptionalText;
  requestId?: OptionalText;
  projectTitle?: OptionalText;
  /** To the client. */
  completionMessage?: OptionalText;
  /** As it was picked; browsers give the content along with it. */
  completionDocument: { name: string; uri: string; mimeType?: OptionalText; file?: Blob | null } | null;
}

/**
 * Completes a project whose work is all approved, and gives where its deliverable lies. A failed notice fails it too,
 * although the project is completed by then.
 */
export async function completeProjectNormally(input: CloseOut) {
  const projectId = normalizeText(input.projectId);
  const clientId = normalizeText(input.clientId);
  const { completionDocument: file } = input;
  if (!projectId) throw new Error('projectId is required to complete a project.');
  if (!clientId) throw new Error('clientId is required to complete a project.');
  if (!file) {
    throw new Error(
      'A final project report or completion output is required before the project can be completed.',
    );
  }
  await requireFinishedWork(projectId);

  const title = firstText(input.projectTitle, 'Project');
  const message = textOrNull(input.completionMessage);
  const companyId = textOrNull(input.companyId);
  const requestId = textOrNull(input.requestId);
  const { downloadURL, storagePath } = await uploadClientDocument({
    clientUid: clientId,
    companyId,
    title: `${title} Completion Document`,
    category: 'report',
    fileName: file.name,
    fileUri: file.uri,
    file: file.file,
    mimeType: file.mimeType,
    description: message ?? `Completion document for ${title}.`,
    status: 'issued',
    projectType: title,
    referenceCode: projectId,
    requestId,
    projectId,
    visibility: 'client_visible',
    outputLevel: 'project',
    documentPurpose: 'final_project_closeout',
  });
  const deliverable = {
    completionDocumentName: file.name,
    completionDocumentUrl: downloadURL,
    completionDocumentStoragePath: storagePath,
  };
  await storeCompletion(projectId, requestId, { completionMessage: message, ...deliverable });

  await notifyProjectCompleted({
    clientId,
    companyId,
    projectId,
    requestId,
    projectTitle: title,
    completionMessage: message ?? `${title} has been completed. Thank you for working with Tavrel.`,
    documentTitle: file.name,
    documentUrl: downloadURL,
  });
  queueAppAuditEvent({
    companyId: companyId ?? clientId,
    clientId,
    actionType: 'project_completed',
    actionLabel: 'Project completed',
    entityType: 'project',
    entityId: projectId,
    entityLabel: title,
    route: `/(admin)/projects/${projectId}`,
    summary: message ?? `${title} was completed and issued to the client.`,
  });
  return deliverable;
}

/** Fails while anything is open. Either way the stored statuses are up to date afterwards. */
async function requireFinishedWork(projectId: string) {
  const [jobs, tasks] = await Promise.all([getProjectJobs(projectId), getProjectTasks(projectId)]);
  if (jobs.length === 0) throw new Error('Create at least one job before completing this project.');
  const judged = jobs.map((job) => {
    const own = getTasksForJob(job.id, tasks);
    return { job, isEmpty: own.length === 0, status: deriveOperationalJobStatus(own) };
  });
  const stale = judged.filter(({ job, status }) => job.status.toLowerCase() !== status);
  if (stale.length > 0) {
    await commitWrites((batch) => {
      for (const { job, status } of stale) {
        const phase = doc(db, 'projects', projectId, 'jobs', job.id);
        batch.update(phase, { status, updatedAt: serverTimestamp() });
      }
    });
  }
  const isFinished =
    tasks.every(isOfficiallyCompleted) &&
    judged.every(({ isEmpty, status }) => !isEmpty && status === 'completed');
  if (isFinished) return;
  await recalculateProjectHierarchyCompletion({
    projectId,
    reason: 'Project completion attempt was blocked because child work remains incomplete.',
  });
  throw new Error(
    'Project completion is locked because some tasks are still pending, in review, overdue, or under correction.',
  );
}

/** On the project and its request at once. Older projects can name a request that is gone. */
async function storeCompletion(
  projectId: string,
  requestId: string | null,
  details: { completionMessage: string | null; completionDocumentStoragePath: string },
) {
  const project = doc(db, 'projects', projectId);
  await changeRecords(async (transaction) => {
    const request = requestId ? await transaction.get(doc(db, 'project_requests', requestId)) : null;
    transaction.update(project, {
      status: 'completed',
      projectStatus: 'completed',
      approvalStatus: 'approved_by_client',
      completedAt: serverTimestamp(),
      completedBy: auth.currentUser?.uid ?? null,
      ...details,
      completionDocumentVisibility: 'client_visible',
      finalOutputRequired: true,
      finalOutputUploaded: true,
      completionBlockedReason: null,
      closeoutStatus: 'completed',
      updatedAt: serverTimestamp(),
    });
    if (request?.exists()) {
      transaction.update(request.ref, {
        status: 'completed',
        linkedProjectStatus: 'completed',
        completedAt: serverTimestamp(),
        updatedAt: serverTimestamp(),
      });
    }
    return {
      result: null,
      mark: markIn(
        project,
        (stored) => stored.completionDocumentStoragePath === details.completionDocumentStoragePath,
      ),
    };
  });
}
