/** How rules, server functions and demo data see the stored records: plain values, read at once from memory. */

export class Timestamp {
  constructor(
    readonly seconds: number,
    readonly nanoseconds: number,
  ) {}

  static fromMillis(millis: number) {
    const seconds = Math.floor(millis / 1000);
    return new Timestamp(seconds, Math.round((millis - seconds * 1000) * 1e6));
  }

  static fromDate(date: Date) {
    return Timestamp.fromMillis(date.getTime());
  }

  static now() {
    return Timestamp.fromMillis(Date.now());
  }

  toMillis() {
    return this.seconds * 1000 + Math.floor(this.nanoseconds / 1e6);
  }

  toDate() {
    return new Date(this.toMillis());
  }
}

/** A value without a plain form (bytes, a position, a reference): it can only be stored again as it is. */
export class StoredValue {
  constructor(readonly value: object) {}
}

export type Fields = Record<string, unknown>;

export interface StoredRecord {
  /** Last segment of the path. */
  id: string;
  /** "companies/acme/notificationRecipients/r1", without the project's prefix. */
  path: string;
  data: Fields;
}

export interface RecordReader {
  get(path: string): StoredRecord | null;
  /** The records directly in a collection, narrowed by fields that must be equal. */
  list(collection: string, equals?: Fields): StoredRecord[];
  /** The records directly in a collection that have one of these values in one of these fields, each record once. */
  listAny(collection: string, oneOf: Record<string, unknown[]>): StoredRecord[];
  /** The records of all collections with this last segment ("notificationRecipients"), wherever they lie. */
  group(collectionId: string, equals?: Fields): StoredRecord[];
}

/** Stands for the time of the commit wherever a value may stand. */
export const serverTime = Symbol('serverTime');

export type RecordChange =
  | { set: string; data: Fields; merge?: boolean }
  /** Dots in a key reach into maps ("billing.status"); fails when the record is missing. */
  | { update: string; data: Fields }
  | { delete: string };

export interface RecordStore extends RecordReader {
  /**
   * What `make` has returned, as long as no record has changed that it read, and while somebody asks now and then. It may
   * depend on nothing else but the key, and not on another remembered answer. Nobody may change what it returns, not even
   * the next `make`, which gets the last answer.
   */
  remember<Answer>(key: string, make: (last: Answer | undefined) => Answer): Answer;
  /** All of it or nothing. Access rules don't apply: the caller of this has checked the right. */
  commit(changes: RecordChange[]): Promise<void>;
}
