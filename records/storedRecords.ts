/**
 * What is stored in each collection. Whoever describes a record enters its collection here, beside the record's type:
 *
 *     declare module '@/records/storedRecords' {
 *       interface StoredRecords {
 *         staff_teams: Loosely<StaffTeam>;
 *       }
 *     }
 *
 * Every field is `unknown` until one of the readers of `values/recordShape.ts` or a `normalize…` function has read it. A
 * subcollection is named with the collection of its parent: "projects/jobs".
 */
export interface StoredRecords {}

/** A stored record with its id. */
export type Row<Name extends keyof StoredRecords> = WithId<StoredRecords[Name]>;
export type WithId<Stored> = Stored & { id: string };

/** The name in `StoredRecords` of the collection at this path: of "projects/p1/jobs" it is "projects/jobs". */
export type CollectionAt<Path extends string> = Path extends `${infer Name}/${string}/${infer Below}`
  ? `${Name}/${CollectionAt<Below>}`
  : Path;

/** The same for a record's path. */
export type CollectionOf<Path extends string> = Path extends `${infer Name}/${string}/${infer Below}`
  ? `${Name}/${CollectionOf<Below>}`
  : Path extends `${infer Name}/${string}`
    ? Name
    : never;
