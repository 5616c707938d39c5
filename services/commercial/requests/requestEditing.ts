import { arrayRemove, arrayUnion, serverTimestamp } from 'firebase/firestore';
import {
  deleteRequestFilesFromStorage,
  type RequestFile,
  takeBackRequestFiles,
  uploadRequestFilesDetailed,
} from '@/services/commercial/requests/requestAttachments';
import { readRequestDocuments, type RequestDocument } from '@/services/commercial/requests/requestRecord';
import { isOpenForClient } from '@/services/commercial/requests/requestStatus';
import {
  buildRequestWishFields,
  findChangedWishes,
  type RequestWishes,
  readWishes,
  type WishFields,
} from '@/services/commercial/requests/requestWishes';
import { findOwnCompanyRow, getCompanyScopedCollectionRows } from '@/session/company/companyRows';
import { EntryChangedError } from '@/session/errors';
import { recordAt } from '@/session/places';
import type { CompanyRow } from '@/session/storedRecords';
import type { CompanyScope } from '@/session/types';
import { commitWrites } from '@/session/writes';
import { type Loosely, readStoredEntries } from '@/values/recordShape';
import { firstText } from '@/values/text';

/** A file as the request's list has it, or as it was picked. */
type StoredFile = Loosely<RequestDocument>;

export interface RequestEdit extends RequestWishes {
  files: readonly RequestFile[];
}

/** The request as the client saw it when he began to edit. */
export interface EditedRequest {
  id: string;
  clientId: string;
  requestCode: string;
  /** Not all that it has: some files aren't for clients, and colleagues may add others meanwhile. */
  documents: readonly RequestFile[];
  /** Only what differs from this is written. Without it all is. */
  wishes?: RequestWishes;
}

/** The consultancy has begun to work on the request, or the company has it no longer. Nothing was written. */
export class RequestLockedError extends Error {
  override name = 'RequestLockedError';
  override message = 'This request can no longer be edited.';
}

/**
 * Stores what a client has changed about his request, and deletes the files that he took off its list. Returns whether
 * deleting them worked.
 */
export async function editRequest(
  request: EditedRequest,
  edit: RequestEdit,
  scope: CompanyScope,
  /** He knows that a colleague has changed the same, or his own earlier try may have done so. */
  replacesOthers = false,
): Promise<boolean> {
  const changes = request.wishes && findChangedWishes(edit, request.wishes);
  const fields = changes
    ? changes.reduce<Partial<WishFields>>((all, part) => ({ ...all, ...part.fields }), {})
    : buildRequestWishFields(edit);
  // Checked before the upload, so that he doesn't wait for it in vain, and again afterwards: it can take minutes.
  const open = await readOpenRequest(request.id, scope);
  if (request.wishes && !replacesOthers) checkWishes(edit, request.wishes, readWishes(open));
  const before = listFiles(open);
  // An earlier try may have stored a picked file although it seemed to fail.
  const files = edit.files.map((file) => {
    const isSame = ({ name, uri }: StoredFile) => uri && uri === file.uri && name === file.name;
    const [earlier] = file.downloadURL ? [] : readRequestDocuments(before.filter(isSame));
    return earlier ?? file;
  });
  const { documents, uploadedStoragePaths } = await uploadFiles(request, files, scope);
  const added = documents.filter(({ storagePath }) => uploadedStoragePaths.includes(storagePath));
  const isKept = isAmong(documents);
  const removed = request.documents.filter((file) => !isKept(file));
  try {
    const stored = await readOpenRequest(request.id, scope);
    const place = recordAt(`project_requests/${request.id}`);
    // File by file: the list holds others that he may not see, or that colleagues add this very moment.
    await commitWrites((batch) => {
      batch.update(place, buildRequestEdit(fields, added));
      batch.update(place, { documents: arrayRemove(...listFiles(stored).filter(isAmong(removed))) });
    });
  } catch (error) {
    console.warn('Request update failed:', error);
    // The change may be stored although it seemed to fail. Unless that is ruled out, the new files stay.
    const stored = await findOwnCompanyRow('project_requests', request.id).catch(() => Promise.reject(error));
    if (!stored || !listFiles(stored).some(isAmong(added))) {
      await takeBackRequestFiles(added);
      throw error;
    }
  }

  try {
    await deleteRequestFilesFromStorage(removed);
    return true;
  } catch (error) {
    console.warn('Delete removed request attachment cleanup error:', error);
    return false;
  }
}

/** Refuses to replace what a colleague has changed to something else meanwhile. */
function checkWishes(edit: RequestWishes, begun: RequestWishes, stored: RequestWishes) {
  const mine = findChangedWishes(edit, begun).map(({ name }) => name);
  const theirs = findChangedWishes(stored, begun).map(({ name }) => name);
  const other = findChangedWishes(stored, edit).find(
    ({ name }) => mine.includes(name) && theirs.includes(name),
  );
  if (other) throw new EntryChangedError(other.name, other.text);
}

export function buildRequestEdit(fields: Partial<WishFields>, added: readonly RequestFile[]) {
  return {
    ...fields,
    documents: arrayUnion(...added),
    updatedAt: serverTimestamp(),
  };
}

async function uploadFiles(request: EditedRequest, files: RequestFile[], { uid }: CompanyScope) {
  try {
    const { clientId, requestCode } = request;
    return await uploadRequestFilesDetailed({ clientId: clientId || uid, requestCode, files });
  } catch (error) {
    console.warn('Request attachment upload error:', error);
    throw error;
  }
}

/** Read through the server function, because not every member may read the request itself. */
async function readOpenRequest(id: string, scope: CompanyScope): Promise<CompanyRow<'project_requests'>> {
  const requests = await getCompanyScopedCollectionRows('project_requests', scope);
  const request = requests.find((row) => row.id === id);
  if (!request || !isOpenForClient(request)) throw new RequestLockedError();
  return request;
}

function listFiles({ documents }: CompanyRow<'project_requests'>): StoredFile[] {
  return readStoredEntries(documents);
}

/** Files are the same when they lie in the same place. */
function isAmong(files: readonly StoredFile[]) {
  const identify = (file: StoredFile) =>
    firstText(file.storagePath, file.downloadURL, file.fileUrl, file.url, file.name);
  const known = new Set(files.map(identify));
  return (file: StoredFile) => known.has(identify(file));
}
