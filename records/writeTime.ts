import type { FieldValue } from 'firebase/firestore';

/**
 * The time that the builder of a record writes. The app hands in `serverTimestamp()`, the demo data a day of theirs: so a builder
 * is a pure function, which the local backend shares without loading the database's client.
 */
export type WriteTime = FieldValue | Date;
