import type { FieldValue } from 'firebase/firestore';

/**
 * The time that is stored in a new record. The app uses `serverTimestamp()`, and the demo data uses dates. Functions that build
 * records receive the time as a parameter. So the local backend can call them without loading the database client.
 */
export type WriteTime = FieldValue | Date;
