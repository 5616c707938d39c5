import { type DocumentSnapshot, getDocFromServer, getDocsFromServer, type Query } from 'firebase/firestore';
import { explainNoNetwork } from '@/session/errors';
import { recordAt, type StoredAt } from '@/session/places';
import type { WithId } from '@/session/storedRecords';

/** One record as the server has it now, or null when there is none. Fails without network. */
export async function readRecord<const Path extends string>(
  path: Path,
): Promise<WithId<StoredAt<Path>> | null> {
  const snapshot = await getDocFromServer(recordAt(path)).catch(explainNoNetwork);
  return snapshot.exists() ? toRow(snapshot) : null;
}

/**
 * The records that a query finds on the server. Fails without network: the client's own `getDocs` would answer an
 * empty list then, and an empty list is a lie.
 */
export async function readRecords<Stored extends object>(query: Query<Stored>): Promise<WithId<Stored>[]> {
  return (await readSnapshots(query)).map(toRow);
}

/** A record with the place where it stands, which its own fields needn't tell. */
export interface PlacedRow<Stored> {
  /** "projects/p1/jobs/j1" */
  path: string;
  /** The id of the record that it lies under: "p1". Null at the top. */
  parentId: string | null;
  row: WithId<Stored>;
}

/** The same for a collection group, whose records lie under many others and may share their ids. */
export async function readRecordsWithPaths<Stored extends object>(
  query: Query<Stored>,
): Promise<PlacedRow<Stored>[]> {
  return (await readSnapshots(query)).map((record) => ({
    path: record.ref.path,
    parentId: record.ref.parent.parent?.id ?? null,
    row: toRow(record),
  }));
}

async function readSnapshots<Stored>(query: Query<Stored>) {
  return (await getDocsFromServer(query).catch(explainNoNetwork)).docs;
}

function toRow<Stored extends object>(record: DocumentSnapshot<Stored>): WithId<Stored> {
  return { ...record.data()!, id: record.id };
}
