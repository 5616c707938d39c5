import { collection, doc, serverTimestamp } from 'firebase/firestore';
import {
  buildRecurringServiceWriteFields,
  RECURRING_CYCLE_TRACKING,
  type RecurringLike,
} from '@/services/commercial/renewals/recurrence';
import { calculateNextRecurringRunDate } from '@/services/commercial/renewals/renewalDates';
import {
  deleteRequestFilesFromStorage,
  type RequestFile,
  uploadRequestFilesDetailed,
} from '@/services/commercial/requests/requestAttachments';
import { generateRequestCode, UNQUOTED_REQUEST } from '@/services/commercial/requests/requestRecord';
import { getClientCreatedRequestFields } from '@/services/commercial/requests/requestStatus';
import { buildRequestWishFields, type RequestWishes } from '@/services/commercial/requests/requestWishes';
import { readRecordShape } from '@/services/recordShape';
import { db } from '@/session/backend';
import { findOwnCompanyRow } from '@/session/company/companyRows';
import { textOrNull } from '@/values/text';
import { commitWrites } from '@/session/writes';

/** Earlier work of the company that a new request is based on. */
export interface PreviousWorkSelection {
  id: string;
  source: 'request' | 'project';
  title: string;
  requestType: string;
  description: string;
}

/** The wishes, and the plan of a repeat service as far as a client makes it. */
export interface RequestSubmission extends RequestWishes, RecurringLike {
  files: readonly RequestFile[];
  previousWork: PreviousWorkSelection | null;
}

export interface RequestAuthor {
  uid: string;
  email: string | null;
  companyId: string;
}

/** What administrators decide about a repeat service. A client's request doesn't speak of it. */
const ADMIN_SETTINGS = new Set([
  'recurrenceApprovalMode',
  'recurrenceCycleCreationTarget',
  'recurrenceCopyScopeAndExecution',
  'recurrenceCopyProjectTaskTemplate',
  'recurrenceAssignSameStaff',
  'recurrenceDoNotCopyAutomatically',
  'recurrenceAdminNote',
]);

/** Stores a client's new request and answers its code. Without the request none of its files is kept. */
export async function submitRequest(submission: RequestSubmission, author: RequestAuthor): Promise<string> {
  const requestCode = generateRequestCode();
  const place = doc(collection(db, 'project_requests'));
  const { documents } = await uploadFiles(submission, author, requestCode);
  try {
    await commitWrites(
      (batch) =>
        batch.set(place, {
          ...buildNewRequest(submission, author, place.id),
          requestCode,
          documents,
          createdAt: serverTimestamp(),
          updatedAt: serverTimestamp(),
        }),
      async () => (await findOwnCompanyRow('project_requests', place.id)) !== null,
    );
  } catch (error) {
    console.warn('Request submission failed:', error);
    await deleteRequestFilesFromStorage(documents).catch((failure: unknown) =>
      console.warn('Rollback request attachment cleanup error:', failure),
    );
    throw error;
  }
  return requestCode;
}

async function uploadFiles({ files }: RequestSubmission, { uid }: RequestAuthor, requestCode: string) {
  try {
    return await uploadRequestFilesDetailed({ clientId: uid, requestCode, files });
  } catch (error) {
    console.warn('Request attachment upload failed:', error);
    throw error;
  }
}

function buildNewRequest(submission: RequestSubmission, author: RequestAuthor, id: string) {
  const wishes = buildRequestWishFields(submission);
  const plan = buildPlan(submission);
  return {
    companyId: author.companyId,
    clientId: author.uid,
    ...getClientCreatedRequestFields(author.uid),
    clientEmail: author.email ?? '',
    ...wishes,
    status: 'submitted',
    source: 'client_app',
    isClientEditable: true,
    ...UNQUOTED_REQUEST,
    ...plan,
    ...readRecordShape(RECURRING_CYCLE_TRACKING, {
      ...plan,
      ...(plan.recurrenceEnabled === true && { recurringPlanId: id, baseRecurringTitle: wishes.title }),
    }),
    ...(submission.previousWork && describeOrigin(submission.previousWork)),
  };
}

function buildPlan(wanted: RecurringLike): Record<string, unknown> {
  const plan = buildRecurringServiceWriteFields({
    ...wanted,
    recurrenceStatus: 'draft',
    nextRecurringRunAt: calculateNextRecurringRunDate(wanted),
  });
  return Object.fromEntries(Object.entries(plan).filter(([setting]) => !ADMIN_SETTINGS.has(setting)));
}

function describeOrigin({ id, source, title }: PreviousWorkSelection) {
  return {
    createdFromPrevious: true,
    sourcePreviousRequestId: source === 'request' ? id : null,
    sourcePreviousProjectId: source === 'project' ? id : null,
    sourcePreviousTitle: textOrNull(title),
    sourcePreviousType: source,
  };
}
