import { describeDenial, listChanged, type Denial, type DenialLog } from '@/backend/access/denials';
import { findRules } from '@/backend/access/match';
import type { Caller, RecordRules, RecordRuleTable, RuleContext } from '@/backend/access/rules';
import { DocumentError, PreconditionError } from '@/backend/database/errors';
import type { Document } from '@/backend/database/paths';
import type { Query } from '@/backend/database/query';
import { createReader, toRecord } from '@/backend/database/records';
import type { Change, CommitResult, DocumentStore } from '@/backend/database/store';
import { timeText, toPlainFields } from '@/backend/database/values';
import type { Write } from '@/backend/database/writes';
import { groupBy } from '@/values/groupBy';

/** Decides what a caller may do with the records. What no rule grants is refused. */
export interface Access {
  mayGet(caller: Caller | null, path: string, document: Document | null): boolean;
  mayList(caller: Caller | null, query: Query): boolean;
  /** Logs that a record or a query is refused, and returns the error for the client. */
  denyRead(caller: Caller | null, read: string | Query): DocumentError;
  /** Stores the writes when every one of them is granted, and throws otherwise. */
  commit(caller: Caller | null, writes: Write[]): CommitResult;
}

type Ids = RuleContext['ids'];

/** As with the hosted database. Lists hold many records, and a few huge ones would make them too long to send. */
const MAX_RECORD = 1024 * 1024;

/** Each of them goes through the whole record again. */
const MAX_WRITES_OF_RECORD = 10;

export function createAccess(store: DocumentStore, table: RecordRuleTable, log: DenialLog): Access {
  const records = createReader(store);

  function contextOf(caller: Caller | null, ids: Ids, after = records, now = new Date()): RuleContext {
    return { caller, ids, records, after, now };
  }

  function mayGet(caller: Caller | null, path: string, document: Document | null) {
    const rule = findRules(table, path);
    return decide(`get ${path}`, () =>
      rule?.rules.get?.(contextOf(caller, rule.ids), document && toRecord(document)),
    );
  }

  function mayList(caller: Caller | null, { collection, facts }: Query) {
    // Any record of the collection: the rule can't know which ones there are.
    const rulesOf = (path: string) => findRules(table, `${path}/*`);
    const isGranted = (rules: RecordRules | undefined, ids: Ids = {}) =>
      decide(`list ${collection}`, () => rules?.list?.(contextOf(caller, ids), facts));
    if (!facts.group) {
      const found = rulesOf(collection);
      return isGranted(found?.rules, found?.ids);
    }
    // Every place where such records may lie has to grant it, and none may lie anywhere else.
    const places = Object.entries(table).filter(([pattern]) => pattern.split('/').at(-2) === collection);
    return (
      places.length > 0 &&
      places.every(([, rules]) => isGranted(rules)) &&
      [...store.collectionsNamed(collection)].every((path) => rulesOf(path) !== null)
    );
  }

  function mayChange(
    caller: Caller | null,
    { path, before, after }: Change,
    context: (ids: Ids) => RuleContext,
  ) {
    const rule = findRules(table, path);
    if (!rule) return false;
    const previous = before ? toPlainFields(before.fields) : {};
    const next = after ? toPlainFields(after.fields) : {};
    const { create, update, delete: remove } = rule.rules;
    return decide(`change ${path}`, () => {
      // A transaction confirms what it has read, or something is deleted that isn't there.
      if (before === after && mayGet(caller, path, before)) return true;
      if (!after) return remove?.(context(rule.ids), previous);
      return before ? update?.(context(rule.ids), next, previous) : create?.(context(rule.ids), next);
    });
  }

  function deny({ path, ...rest }: Denial) {
    // Whoever knows the code of an invite can join the company.
    const code = findRules(table, path)?.ids.code;
    log(describeDenial({ ...rest, path: code ? path.replace(code, '{code}') : path }));
    return denial();
  }

  return {
    mayGet,
    mayList,
    denyRead(caller, read) {
      if (typeof read === 'string') return deny({ caller, operation: 'get', path: read });
      const { equals, contains, oneOf } = read.facts;
      const fields = Object.keys({ ...equals, ...contains, ...oneOf });
      return deny({ caller, operation: 'list', path: read.collection, fields });
    },
    commit(caller, writes) {
      const check = (changes: Change[]) => {
        const after = createReader(store, new Map(changes.map((change) => [change.path, change.after])));
        // The time that the batch is stamped with.
        const now = changes[0] && new Date(changes[0].time / 1000);
        const context = (ids: Ids) => contextOf(caller, ids, after, now);
        if (changes.some((change) => JSON.stringify(change.after?.fields ?? null).length > MAX_RECORD)) {
          throw new DocumentError('INVALID_ARGUMENT', 'A record is too large.');
        }
        const refused = changes.filter((change) => !mayChange(caller, change, context));
        if (refused.length === 0) return;
        const real = refused.find((change) => !isRepeat(change));
        if (!real) throw denial();
        const { path, before, after: next } = real;
        const operation = !next ? 'delete' : before ? 'update' : 'create';
        const fields = next ? listChanged(before?.fields, next.fields) : [];
        throw deny({ caller, operation, path, fields });
      };
      const ofRecords = groupBy(writes, ({ path }) => path);
      if ([...ofRecords.values()].some(({ length }) => length > MAX_WRITES_OF_RECORD)) {
        throw new DocumentError('INVALID_ARGUMENT', 'A record is changed too often at once.');
      }
      try {
        return store.commit(writes, check);
      } catch (error) {
        // Whether a record exists is told only to those who may read it.
        const path = error instanceof PreconditionError ? error.path : null;
        if (path && !mayGet(caller, path, store.get(path))) throw deny({ caller, operation: 'get', path });
        throw error;
      }
    },
  };
}

const denial = () => new DocumentError('PERMISSION_DENIED', 'Missing or insufficient permissions.');

/**
 * Whether a write says again what is stored, only at another time. The answer to the first was lost on its way, and its writer
 * takes the refusal for one: in the log it would hide what somebody really may not do.
 */
function isRepeat({ before, after, time }: Change): boolean {
  if (!before || !after) return false;
  const changed = listChanged(before.fields, after.fields);
  const isStamped = (field: string) => after.fields[field]?.timestampValue === timeText(time);
  return changed.length > 0 && changed.every(isStamped);
}

/** A rule that fails grants nothing. */
function decide(what: string, rule: () => boolean | undefined): boolean {
  try {
    return rule() === true;
  } catch (error) {
    console.error(`The rule for "${what}" failed, so it was refused:`, error);
    return false;
  }
}
