import { browserLocalPersistence, indexedDBLocalPersistence } from 'firebase/auth';

export const authPersistence = [indexedDBLocalPersistence, browserLocalPersistence];
