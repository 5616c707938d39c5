import { doc, getDocFromServer, getDocsFromServer, type DocumentData, type Query } from 'firebase/firestore';
import { db } from '@/session/backend';
import { explainNoNetwork } from '@/session/errors';

/** A stored record with its id, as it stands in the database. */
export type Row = DocumentData & { id: string };

/** One record as the server has it now, or null when there is none. Fails without network. */
export async function readRecord(path: string): Promise<Row | null> {
  const snapshot = await getDocFromServer(doc(db, path)).catch(explainNoNetwork);
  return snapshot.exists() ? { ...snapshot.data(), id: snapshot.id } : null;
}

/**
 * The records that a query finds on the server. Fails without network: the client's own `getDocs` would answer an
 * empty list then, and an empty list is a lie.
 */
export async function readRecords(query: Query): Promise<Row[]> {
  const snapshot = await getDocsFromServer(query).catch(explainNoNetwork);
  return snapshot.docs.map((record) => ({ ...record.data(), id: record.id }));
}
