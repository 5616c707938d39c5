import { adminMay } from '@/backend/access/administrators';
import { findPerson, isSelf } from '@/backend/access/callers';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';
import { isServerTime } from '@/backend/access/serverTime';
import type { Fields } from '@/backend/records';
import { AUDIT_TEXT_LENGTHS } from '@/session/auditEventTexts';
import { normalizeEmail } from '@/values/text';

export const AUDIT_RULES: RecordRuleTable = {
  // Nobody changes or deletes what has been written down.
  'app_audit_events/{id}': {
    get: adminMay.auditTrail.get,
    list: adminMay.auditTrail.list,
    create: (context, next) =>
      isSelf(context, next.actorUid) &&
      signsAsHimself(context, next) &&
      isNew(context, next) &&
      isOfRealSize(next),
  },
};

/** The trail shows who acted as the event says it. Without a profile nobody has done anything yet. */
function signsAsHimself({ caller, records }: RuleContext, { actorRole, actorEmail }: Fields): boolean {
  const person = findPerson(records, caller?.uid);
  return (
    person !== null &&
    (!actorRole || actorRole === person.role) &&
    (!actorEmail ||
      [caller?.email, person.data.email].map(normalizeEmail).includes(normalizeEmail(actorEmail)))
  );
}

function isOfRealSize(event: Fields): boolean {
  return Object.entries(event).every(([field, text]) => {
    if (field === 'createdAt') return true;
    const length = AUDIT_TEXT_LENGTHS.get(field);
    return length !== undefined && (text === null || (typeof text === 'string' && text.length <= length));
  });
}

/** Nobody proves afterwards that he was in time, nor pushes the others' events out of sight with some from the future. */
function isNew(context: RuleContext, { createdAt }: Fields): boolean {
  return createdAt === undefined || isServerTime(context, createdAt);
}
