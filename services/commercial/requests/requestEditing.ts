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
  type ChangedWish,
  findChangedWishes,
  type RequestWishes,
  readWishes,
  saysSame,
  type WishFields,
} from '@/services/commercial/requests/requestWishes';
import { findOwnCompanyRow, getCompanyScopedCollectionRows } from '@/session/company/companyRows';
import { EntryChangedError } from '@/session/errors';
import { recordAt } from '@/session/places';
import type { CompanyRow } from '@/session/storedRecords';
import type { CompanyScope } from '@/session/types';
import { rememberUnheard } from '@/session/unheardSteps';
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
 * What a client knows to be stored although his form doesn't show it: wishes of his own that were stored unheard, and those
 * of a colleague that he was told of.
 */
const knownWishes = rememberUnheard<{ wish: ChangedWish; isOwn: boolean }>();

/**
 * Stores what a client has changed about his request, and deletes the files that he took off its list. Returns whether
 * deleting them worked.
 */
export async function editRequest(
  request: EditedRequest,
  edit: RequestEdit,
  scope: CompanyScope,
): Promise<boolean> {
  // Checked before the upload, so that he doesn't wait for it in vain, and again afterwards: it can take minutes.
  const open = await readOpenRequest(request.id, scope);
  const changes = request.wishes && findNews(request.id, edit, request.wishes, readWishes(open));
  const fields = changes
    ? changes.reduce<Partial<WishFields>>((all, part) => ({ ...all, ...part.fields }), {})
    : buildRequestWishFields(edit);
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
    for (const wish of changes ?? []) knownWishes.add(request.id, { wish, isOwn: true });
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
  knownWishes.forget(request.id);

  try {
    await deleteRequestFilesFromStorage(removed);
    return true;
  } catch (error) {
    console.warn('Delete removed request attachment cleanup error:', error);
    return false;
  }
}

/**
 * What he has changed, also back to what it was before a press that was stored unheard. Refuses to replace what a
 * colleague has changed to something else meanwhile, until he has been told of it.
 */
function findNews(id: string, edit: RequestWishes, begun: RequestWishes, stored: RequestWishes) {
  const mine = findChangedWishes(edit, begun);
  const news = findChangedWishes(edit, stored);
  for (const wish of findChangedWishes(stored, begun)) {
    const earlier = knownWishes.find(id, (other) => isSameWish(other.wish, wish));
    const replacing = news.find(({ name }) => name === wish.name);
    const isMine = mine.some(({ name }) => name === wish.name);
    if (replacing && isMine && !earlier) {
      knownWishes.add(id, { wish, isOwn: false });
      throw new EntryChangedError(wish.name, wish.text);
    }
    if (replacing && !isMine && earlier?.isOwn) mine.push(replacing);
  }
  return mine;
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

function isSameWish(one: ChangedWish, other: ChangedWish): boolean {
  return one.name === other.name && saysSame(one.fields, other.fields, Object.keys(one.fields));
}

/** Files are the same when they lie in the same place. */
function isAmong(files: readonly StoredFile[]) {
  const identify = (file: StoredFile) =>
    firstText(file.storagePath, file.downloadURL, file.fileUrl, file.url, file.name);
  const known = new Set(files.map(identify));
  return (file: StoredFile) => known.has(identify(file));
}
