import type { FileRuleTable, RecordRuleTable } from '@/backend/access/rules';

/** Every rule of the backend. What no pattern here matches is refused. */
export const RECORD_RULES: RecordRuleTable = {};

export const FILE_RULES: FileRuleTable = {};
