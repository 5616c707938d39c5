import {
  asksForOwn,
  changesOnly,
  isActiveMember,
  isAdmin,
  isOwnRecord,
  isOwnWork,
  isSelf,
  isStaff,
  readsOwn,
} from '@/backend/access/callers';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';
import type { Fields, RecordReader } from '@/backend/records';
import { groupByPerson, toEntry } from '@/session/company/recipientEntries';
import { normalizeEmail } from '@/values/text';

const READ_MARKS = ['read', 'isRead', 'openedAt', 'updatedAt'];

/** What is known of an event once its e-mails are queued. */
const EVENT_OUTCOME = ['emailQueueCount', 'emailSkipReason', 'status', 'processedAt', 'updatedAt'];

// Members of a company share its notices and administrators theirs: somebody else may just have deleted one. So whoever
// has an inbox may ask for a notice that isn't there, and "delete" it.
export const NOTICE_RULES: RecordRuleTable = {
  'client_notifications/{id}': {
    get: (context, notice) => isAdmin(context) || readsOwn(context, notice),
    list: (context, query) => isAdmin(context) || asksForOwn(context, query),
    create: isAdmin,
    update: (context, next, previous) =>
      isOwnRecord(context, previous) && changesOnly(next, previous, READ_MARKS),
    delete: isOwnRecord,
  },

  // One inbox for all administrators. Everybody's actions are reported there.
  'admin_notifications/{id}': {
    get: isAdmin,
    list: isAdmin,
    create: (context, next) =>
      next.read === false &&
      (isAdmin(context) || isStaff(context) || (isOwnRecord(context, next) && isOwnWork(context, next))),
    update: (context, next, previous) => isAdmin(context) && changesOnly(next, previous, READ_MARKS),
    delete: isAdmin,
  },

  'staff_notifications/{id}': {
    get: (context, notice) => isStaff(context) && (!notice || isSelf(context, notice.data.staffId)),
    list: (context, { equals, group }) => isStaff(context) && !group && isSelf(context, equals.staffId),
    create: isAdmin,
    update: (context, next, previous) =>
      isSelf(context, previous.staffId) && changesOnly(next, previous, READ_MARKS),
    delete: (context, previous) => isSelf(context, previous.staffId),
  },

  'notification_events/{id}': {
    create: (context, next) => mayReport(context, next) && next.status === 'pending',
    update: (context, next, previous) =>
      mayReport(context, previous) &&
      previous.status === 'pending' &&
      changesOnly(next, previous, EVENT_OUTCOME),
  },

  // A sender outside the app delivers what lies here, so nobody may address whom he likes in the company's name.
  'email_notification_queue/{id}': {
    create: (context, next) =>
      mayReport(context, next) &&
      next.status === 'pending' &&
      next.attemptCount === 0 &&
      next.attempts === 0 &&
      // Whatever follows a line break there would be taken for another header, such as one with more recipients.
      [next.subject, next.recipientEmail].every((line) => !/[\r\n]/.test(String(line))) &&
      context.records.get(`notification_events/${String(next.eventId)}`)?.data.companyId === next.companyId &&
      addressesOf(context, String(next.companyId)).has(normalizeEmail(next.recipientEmail)),
  },
};

/** Clients only for their own company, and no longer once they have left it. */
function mayReport(context: RuleContext, { companyId }: Fields): boolean {
  return isAdmin(context) || isStaff(context) || isActiveMember(context, companyId);
}

/** By batch and company: a batch can hold thousands of e-mails, and a company as many recipients. */
const knownAddresses = new WeakMap<RecordReader, Map<string, Set<string>>>();

/** The addresses on the company's list that are switched on. */
function addressesOf({ records, after }: RuleContext, companyId: string): Set<string> {
  const known = knownAddresses.get(after) ?? new Map<string, Set<string>>();
  knownAddresses.set(after, known);
  const addresses = known.get(companyId) ?? readAddresses(records, `companies/${companyId}`);
  known.set(companyId, addresses);
  return addresses;
}

function readAddresses(records: RecordReader, path: string): Set<string> {
  const listed = records.get(path)?.data.notificationRecipients;
  const entries = [
    ...(Array.isArray(listed) ? listed : []).flatMap((entry) => toEntry(entry, '', null)),
    ...records.list(`${path}/notificationRecipients`).flatMap(({ id, data }) => toEntry(data, id, id)),
  ];
  const active = groupByPerson(entries).filter(({ recipient }) => recipient.isActive);
  return new Set(active.map(({ recipient }) => recipient.email));
}
