import type { RecordRules } from '@/backend/access/rules';

/** The rules of records when a test isn't about who may do what. */
export const anybody: RecordRules = {
  get: () => true,
  list: () => true,
  create: () => true,
  update: () => true,
  delete: () => true,
};
