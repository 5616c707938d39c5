import type { Fields, RecordReader, StoredRecord } from '@/backend/records';

/** Who sends a request, as a verified ID token says. */
export interface Caller {
  uid: string;
  email: string;
  /** As the account itself says. */
  name: string;
}

export interface RuleContext {
  /** Null when nobody is signed in. */
  caller: Caller | null;
  /** The parts of the path that stand in braces in the rule's pattern. */
  ids: Record<string, string>;
  /** Everything as it is stored now. */
  records: RecordReader;
  /** Everything as it will be once the whole batch is stored; the same as `records` for reads. */
  after: RecordReader;
  now: Date;
  /** The fields that a write names, be it with their stored values. Empty for reads. */
  named: readonly string[];
}

/** What a query is sure to answer with: a list rule grants it only when these facts prove the right. */
export interface QueryFacts {
  /** Fields that every result must have with exactly this value. */
  equals: Fields;
  /** Fields whose list must contain this value. */
  contains: Fields;
  /** Fields whose value must be one of these. */
  oneOf: Record<string, unknown[]>;
  /** Asked over all collections of the same name. */
  group: boolean;
}

/** What may be done with the records at one path pattern. An operation that isn't named is refused. */
export interface RecordRules {
  get?: (context: RuleContext, record: StoredRecord | null) => boolean;
  list?: (context: RuleContext, query: QueryFacts) => boolean;
  create?: (context: RuleContext, next: Fields) => boolean;
  update?: (context: RuleContext, next: Fields, previous: Fields) => boolean;
  delete?: (context: RuleContext, previous: Fields) => boolean;
}

/** Patterns such as "companies/{companyId}/notificationRecipients/{id}". */
export type RecordRuleTable = Record<string, RecordRules>;

export interface UploadFacts {
  size: number;
  contentType: string;
}

export interface FileContext extends RuleContext {
  /** The file's whole path, as records name it. */
  path: string;
}

export interface FileRules {
  /** Reading with the caller's own token; whoever holds a download address reads without one. */
  read?: (context: FileContext) => boolean;
  upload?: (context: FileContext, file: UploadFacts) => boolean;
  delete?: (context: FileContext) => boolean;
}

/** Patterns such as "collaboration-attachments/{uploaderId}/{scope}/{name}". */
export type FileRuleTable = Record<string, FileRules>;
