import { browserLocalPersistence } from 'firebase/auth';

/**
 * Keeps people signed in when a page is opened again. Not in the browser's database: WebKit keeps the page that somebody
 * has left, its open transaction included, and every later page would wait for that.
 */
export const authPersistence = browserLocalPersistence;
