import { recordsNamed } from '@/records/places';
import { readRecordsWithPaths } from '@/records/reads';
import type { Row } from '@/records/storedRecords';

/** A document from a client user's own list. */
export interface UserDocument {
  uid: string;
  row: Row<'users/client_documents'>;
}

/** For administrators: every user's own list in one query, unsorted and without the companies' copies. */
export async function readAllUserDocuments(): Promise<UserDocument[]> {
  const documents = await readRecordsWithPaths(recordsNamed('client_documents'));
  return documents.flatMap(({ path, parentId, row }) =>
    parentId && path.startsWith('users/') ? [{ uid: parentId, row }] : [],
  );
}
