import { isDeepStrictEqual } from 'node:util';
import { isAdmin } from '@/backend/access/callers';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';
import { type Fields, Timestamp } from '@/backend/records';
import { toMillis } from '@/values/storedTimes';

/** Whether a time is that of this write, and not one that its writer has chosen. */
export function isServerTime({ now }: RuleContext, value: unknown): boolean {
  return value instanceof Timestamp && Math.floor(value.toMillis()) === now.getTime();
}

/** Hours off on a phone that was set by hand in the wrong zone. */
const WRONG_CLOCK_MS = 24 * 3_600_000;

/**
 * Whether an entry of a list, which carries the device's time, is new. Entries are ordered by their times: one dated ahead
 * would stay the last word, one dated back would rewrite the past.
 */
export function isNew({ now }: RuleContext, createdAt: unknown): boolean {
  return Math.abs(toMillis(createdAt) - now.getTime()) < WRONG_CLOCK_MS;
}

/**
 * Whether a field says when something happened to the record. Lists are sorted by such times, and one ahead would stay on
 * top for good. When a repeat service is due is a plan.
 */
const isStamp = (field: string) => field.endsWith('At') && field !== 'nextRecurringRunAt';

/** Adds to every rule that clients and staff stamp records with the time of their write. */
export function withServerTimes(table: RecordRuleTable): RecordRuleTable {
  const isStamped = (context: RuleContext, next: Fields, previous: Fields) =>
    isAdmin(context) ||
    Object.entries(next).every(
      ([field, value]) =>
        !isStamp(field) ||
        !value ||
        isDeepStrictEqual(value, previous[field]) ||
        isServerTime(context, value),
    );
  return Object.fromEntries(
    Object.entries(table).map(([pattern, { create, update, ...rules }]) => [
      pattern,
      {
        ...rules,
        create: create && ((context, next) => create(context, next) && isStamped(context, next, {})),
        update:
          update &&
          ((context, next, previous) =>
            update(context, next, previous) && isStamped(context, next, previous)),
      },
    ]),
  );
}
