import { serverTimestamp } from 'firebase/firestore';
import { findOwnCompanyRow, resolveCompanyScope } from '@/company/companyRows';
import type { CompanyRow } from '@/company/companyRows';
import { isTouched, type NewRecordEdit } from '@/records/edits';
import { storeWithFiles } from '@/records/files/uploads';
import { recordAt } from '@/records/places';
import { commitWrites, drawId } from '@/records/writes';
import { RECURRENCE_SETTINGS } from '@/services/commercial/renewals/recurrence';
import {
  ADMIN_SETTINGS,
  buildNewRequest,
  type RequestAuthor,
  type RequestSubmission,
  toSettledFields,
} from '@/services/commercial/requests/newRequest';
import {
  type RequestFile,
  uploadRequestFilesDetailed,
} from '@/services/commercial/requests/requestAttachments';
import { editRequest, RequestLockedError } from '@/services/commercial/requests/requestEditing';
import {
  generateRequestCode,
  type ProjectRequestLike,
  readRequestDocuments,
} from '@/services/commercial/requests/requestRecord';
import { checkWishes } from '@/services/commercial/requests/requestWishes';
import { isSame } from '@/values/isSame';
import { readFields } from '@/values/recordShape';
import { normalizeText } from '@/values/text';

/** What a client decides once for all: the repeat plan, and the work from which his request starts. */
const SETTLED = [
  ...Object.keys(RECURRENCE_SETTINGS).filter((name) => !ADMIN_SETTINGS.some((setting) => setting === name)),
  'sourcePreviousRequestId',
  'sourcePreviousProjectId',
];

const readSettled = (request: ProjectRequestLike) => SETTLED.map((name) => readFields(request)[name] ?? null);

type Earlier = Pick<NewRecordEdit<RequestSubmission>, 'id' | 'known'>;

/**
 * Stores a client's new request, and returns its code. If an earlier press has stored it under the same id although it
 * seemed to fail, that request is corrected to what he says now.
 */
export async function submitRequest(
  submission: RequestSubmission,
  author: RequestAuthor,
  { id, known }: Earlier = { id: drawId(), known: [] },
): Promise<string> {
  const requestCode = generateRequestCode();
  const { documents, uploadedStoragePaths } = await uploadFiles(submission, author, requestCode);
  try {
    await storeWithFiles(uploadedStoragePaths, () =>
      commitWrites((batch) =>
        batch.set(
          recordAt(`project_requests/${id}`),
          buildNewRequest(submission, author, { id, requestCode, documents }, serverTimestamp()),
        ),
      ),
    );
    return requestCode;
  } catch (error) {
    console.warn('Request submission failed:', error);
    const stored = await findOwnCompanyRow('project_requests', id).catch(() => Promise.reject(error));
    if (stored?.requestCode === requestCode) return requestCode;
    if (!stored) throw error;
    return correctRequest(stored, { id, entries: submission, known }, author);
  }
}

async function correctRequest(
  stored: CompanyRow<'project_requests'>,
  edit: NewRecordEdit<RequestSubmission>,
  author: RequestAuthor,
): Promise<string> {
  const { id, entries: submission, known } = edit;
  const requestCode = normalizeText(stored.requestCode);
  // He can't change these of a request that is stored, nor anything once the consultancy works on it.
  const storeAnother = () => submitRequest(submission, author, { id: `${id}-corrected`, known });
  const settled = readSettled(toSettledFields(submission));
  const isSettledAnew = known.some(
    (sent) => !isSame(readSettled(toSettledFields({ ...submission, ...sent })), settled),
  );
  if (isSettledAnew && !isSame(readSettled(stored), settled)) return storeAnother();

  const identify = ({ name, uri }: RequestFile) => `${name} ${uri}`;
  const documents = readRequestDocuments(stored.documents);
  const hasSameFiles =
    !isTouched(edit, 'files') || isSame(documents.map(identify), submission.files.map(identify));
  if (hasSameFiles && isSame(checkWishes(edit, stored), {})) return requestCode;
  try {
    const scope = resolveCompanyScope(author.uid, author.companyId);
    await editRequest({ id, clientId: author.uid, requestCode }, edit, scope);
    return requestCode;
  } catch (error) {
    if (error instanceof RequestLockedError) return storeAnother();
    throw error;
  }
}

async function uploadFiles({ files }: RequestSubmission, { uid }: RequestAuthor, requestCode: string) {
  try {
    return await uploadRequestFilesDetailed({ clientId: uid, requestCode, files });
  } catch (error) {
    console.warn('Request attachment upload failed:', error);
    throw error;
  }
}
