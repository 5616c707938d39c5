import {
  collection,
  collectionGroup,
  type CollectionReference,
  doc,
  type DocumentReference,
  type Query,
} from 'firebase/firestore';
// oxlint-disable-next-line no-restricted-imports -- here it learns what lies where
import { db } from '@/session/backend';
import type { CollectionAt, CollectionOf, StoredRecords } from '@/session/storedRecords';

// Where records lie. A place knows the type of what is stored there, and so does whatever is read from it.

type StoredIn<Name> = Name extends keyof StoredRecords ? StoredRecords[Name] : never;
/** What the record at this path holds. */
export type StoredAt<Path extends string> = StoredIn<CollectionOf<Path>>;

/** One record: recordAt(`projects/${projectId}/jobs/${jobId}`). */
export function recordAt<const Path extends string>(path: Path) {
  return doc(db, path) as DocumentReference<StoredAt<Path>>;
}

/** A collection: recordsIn('projects'), recordsIn(`projects/${projectId}/jobs`). */
export function recordsIn<const Path extends string>(path: Path) {
  return collection(db, path) as CollectionReference<StoredIn<CollectionAt<Path>>>;
}

/** Each collection by its own name alone, as a group finds it. */
type Groups = {
  [Name in keyof StoredRecords as Name extends `${string}/${infer Own}` ? Own : Name]: StoredRecords[Name];
};

/** All collections of this name, below whatever record they lie: recordsNamed('jobs'). */
export function recordsNamed<Name extends keyof Groups>(name: Name) {
  return collectionGroup(db, name) as Query<Groups[Name]>;
}
