import {
  collection,
  collectionGroup,
  type CollectionReference,
  doc,
  type DocumentReference,
  type Query,
} from 'firebase/firestore';
// oxlint-disable-next-line no-restricted-imports -- this file adds types to the references
import { db } from '@/records/connection/backend';
import type { CollectionAt, CollectionOf, StoredRecords } from '@/records/storedRecords';

// Creates typed references to stored records. The data that is read through a reference is typed, too.

type StoredIn<Name> = Name extends keyof StoredRecords ? StoredRecords[Name] : never;
/** The type of the record at this path. */
export type StoredAt<Path extends string> = StoredIn<CollectionOf<Path>>;

/** Refers to one record: recordAt(`projects/${projectId}/jobs/${jobId}`). */
export function recordAt<const Path extends string>(path: Path) {
  return doc(db, path) as DocumentReference<StoredAt<Path>>;
}

/** Refers to a collection: recordsIn('projects') or recordsIn(`projects/${projectId}/jobs`). */
export function recordsIn<const Path extends string>(path: Path) {
  return collection(db, path) as CollectionReference<StoredIn<CollectionAt<Path>>>;
}

/** Record types, keyed by the name of the collection group. For example, "projects/jobs" becomes "jobs". */
type Groups = {
  [Name in keyof StoredRecords as Name extends `${string}/${infer Own}` ? Own : Name]: StoredRecords[Name];
};

/** Refers to all collections with this name, whatever their parent: recordsNamed('jobs'). */
export function recordsNamed<Name extends keyof Groups>(name: Name) {
  return collectionGroup(db, name) as Query<Groups[Name]>;
}
