import { type DocumentSnapshot, getDocFromServer, getDocsFromServer, type Query } from 'firebase/firestore';
import { explainNoNetwork } from '@/session/errors';
import { recordAt, type StoredAt } from '@/session/places';
import type { WithId } from '@/session/storedRecords';

/** Reads one record from the server; null when there is none. Fails without network. */
export async function readRecord<const Path extends string>(
  path: Path,
): Promise<WithId<StoredAt<Path>> | null> {
  const snapshot = await getDocFromServer(recordAt(path)).catch(explainNoNetwork);
  return snapshot.exists() ? toRow(snapshot) : null;
}

/**
 * Reads the records that a query finds on the server. Fails without network, where the client's own `getDocs` would
 * return an empty list.
 */
export async function readRecords<Stored extends object>(query: Query<Stored>): Promise<WithId<Stored>[]> {
  return (await readSnapshots(query)).map(toRow);
}

/** A record with its path, which its own fields may not contain. */
export interface PlacedRow<Stored> {
  /** "projects/p1/jobs/j1" */
  path: string;
  /** The id of the record above it: "p1". Null in a top-level collection. */
  parentId: string | null;
  row: WithId<Stored>;
}

/** The same for a collection group, whose records belong to different parents and may have the same id. */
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
