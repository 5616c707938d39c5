import type { FieldValue } from 'firebase/firestore';

/**
 * The time that is passed to a function that builds a record. The app passes `serverTimestamp()`, and the demo data passes a date.
 * So these functions are pure, and the local backend can use them without loading the database client.
 */
export type WriteTime = FieldValue | Date;
