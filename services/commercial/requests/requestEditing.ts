import { arrayRemove, arrayUnion, serverTimestamp } from 'firebase/firestore';
import {
  deleteRequestFilesFromStorage,
  type RequestFile,
  takeBackRequestFiles,
  uploadRequestFilesDetailed,
} from '@/services/commercial/requests/requestAttachments';
import { isOpenForClient } from '@/services/commercial/requests/requestStatus';
import { buildRequestWishFields, type RequestWishes } from '@/services/commercial/requests/requestWishes';
import { findOwnCompanyRow, getCompanyScopedCollectionRows } from '@/session/company/companyRows';
import { recordAt } from '@/session/places';
import type { Row } from '@/session/reads';
import type { CompanyScope } from '@/session/types';
import { commitWrites } from '@/session/writes';
import { firstText } from '@/values/text';

export interface RequestEdit extends RequestWishes {
  files: readonly RequestFile[];
}

/** The request as whoever edits it has seen it. */
export interface EditedRequest {
  id: string;
  clientId: string;
  requestCode: string;
  /** Not all that it has: some files aren't for clients, and colleagues may add others meanwhile. */
  documents: readonly RequestFile[];
}

/** The consultancy has begun to work on the request, or the company has it no longer. Nothing was written. */
export class RequestLockedError extends Error {
  override name = 'RequestLockedError';
  override message = 'This request can no longer be edited.';
}

/**
 * Stores what a client has changed about his request. The files that he took off its list are deleted; answers whether
 * that worked.
 */
export async function editRequest(
  request: EditedRequest,
  edit: RequestEdit,
  scope: CompanyScope,
): Promise<boolean> {
  // Asked before the upload, for which he would wait in vain, and again after it: that can take minutes.
  const before = listFiles(await readOpenRequest(request.id, scope));
  // An earlier try may have stored a picked file unnoticed.
  const files = edit.files.map(
    (file) =>
      (!file.downloadURL && before.find(({ name, uri }) => uri && uri === file.uri && name === file.name)) ||
      file,
  );
  const { documents, uploadedStoragePaths } = await uploadFiles(request, files, scope);
  const added = documents.filter(({ storagePath }) => uploadedStoragePaths.includes(storagePath));
  const isKept = isAmong(documents);
  const removed = request.documents.filter((file) => !isKept(file));
  try {
    const stored = await readOpenRequest(request.id, scope);
    const place = recordAt(`project_requests/${request.id}`);
    // File by file: the list holds others that he may not see, or that colleagues add this very moment.
    await commitWrites((batch) => {
      batch.update(place, buildRequestEdit(edit, added));
      batch.update(place, { documents: arrayRemove(...listFiles(stored).filter(isAmong(removed))) });
    });
  } catch (error) {
    console.warn('Request update failed:', error);
    // Only the answer may have been lost. While nobody can tell, the new files stay: the request may name them.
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

export function buildRequestEdit(wishes: RequestWishes, added: readonly RequestFile[]) {
  return {
    ...buildRequestWishFields(wishes),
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

/** Only the server function shows requests to every member. */
async function readOpenRequest(id: string, scope: CompanyScope): Promise<Row> {
  const requests = await getCompanyScopedCollectionRows('project_requests', scope);
  const request = requests.find((row) => row.id === id);
  if (!request || !isOpenForClient(request)) throw new RequestLockedError();
  return request;
}

function listFiles({ documents }: Row): RequestFile[] {
  return Array.isArray(documents) ? documents : [];
}

/** A stored file is known by where it lies. */
function isAmong(files: readonly RequestFile[]) {
  const identify = (file: RequestFile & { url?: unknown }) =>
    firstText(file.storagePath, file.downloadURL, file.fileUrl, file.url, file.name);
  const known = new Set(files.map(identify));
  return (file: RequestFile) => known.has(identify(file));
}
