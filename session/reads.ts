import {
  doc,
  getDocFromServer,
  getDocsFromServer,
  type DocumentData,
  type DocumentSnapshot,
  type Query,
} from 'firebase/firestore';
import { db } from '@/session/backend';
import { explainNoNetwork } from '@/session/errors';

/** A stored record with its id, as it stands in the database. */
export type Row = DocumentData & { id: string };

/** One record as the server has it now, or null when there is none. Fails without network. */
export async function readRecord(path: string): Promise<Row | null> {
  const snapshot = await getDocFromServer(doc(db, path)).catch(explainNoNetwork);
  return snapshot.exists() ? toRow(snapshot) : null;
}

/**
 * The records that a query finds on the server. Fails without network: the client's own `getDocs` would answer an
 * empty list then, and an empty list is a lie.
 */
export async function readRecords(query: Query): Promise<Row[]> {
  return (await readSnapshots(query)).map(toRow);
}

/** A record with the place where it stands, which its own fields needn't tell. */
export interface PlacedRow {
  /** "projects/p1/jobs/j1" */
  path: string;
  /** The id of the record that it lies under: "p1". Null at the top. */
  parentId: string | null;
  row: Row;
}

/** The same for a collection group, whose records lie under many others and may share their ids. */
export async function readRecordsWithPaths(query: Query): Promise<PlacedRow[]> {
  return (await readSnapshots(query)).map((record) => ({
    path: record.ref.path,
    parentId: record.ref.parent.parent?.id ?? null,
    row: toRow(record),
  }));
}

async function readSnapshots(query: Query): Promise<DocumentSnapshot[]> {
  return (await getDocsFromServer(query).catch(explainNoNetwork)).docs;
}

function toRow(record: DocumentSnapshot): Row {
  return { ...record.data(), id: record.id };
}
