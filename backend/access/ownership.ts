import { findClient, findPerson, hasFullAccess, isActiveClient, isMemberOf } from '@/backend/access/callers';
import type { QueryFacts, RuleContext } from '@/backend/access/rules';
import type { Fields, StoredRecord } from '@/backend/records';
import { toRecordId } from '@/values/recordIds';
import { normalizeText } from '@/values/text';

// Whose a record is: what a client may read and act on.

/** Whether a record is the client's own or his company's. Older records only know the client user. */
export function isOwnRecord(context: RuleContext, { companyId, clientId }: Fields): boolean {
  const client = findClient(context);
  if (!client) return false;
  return (
    companyId === client.companyId || clientId === client.id || (!companyId && clientId === client.companyId)
  );
}

/** Whether a record is the client's own and he may still act in his company's name. */
export function isActiveOwner(context: RuleContext, record: Fields): boolean {
  return isOwnRecord(context, record) && isActiveClient(context);
}

/** Whether a record is the client's own and he may see what is commercial about it, and answer it. */
export function ownsWithFullAccess(context: RuleContext, record: Fields): boolean {
  return isOwnRecord(context, record) && hasFullAccess(context);
}

/** Whether a client may read a record, which can be gone: somebody of his company may just have deleted it. */
export function readsOwn(context: RuleContext, record: StoredRecord | null): boolean {
  return findClient(context) !== null && (!record || isOwnRecord(context, record.data));
}

/** Whether a query can only find the client's own records or his company's. */
export function asksForOwn(context: RuleContext, { equals, group }: QueryFacts): boolean {
  const client = findClient(context);
  return (
    client !== null && !group && (equals.companyId === client.companyId || equals.clientId === client.id)
  );
}

/** The oldest work knows only the colleague who asked for it. The whole company sees that too. */
export function isCompanyWork(context: RuleContext, work: Fields): boolean {
  const owner = findPerson(context.records, readLink(work.clientId));
  return isOwnRecord(context, work) || (!work.companyId && isMemberOf(context, owner?.companyId));
}

/** An id as the app takes it from a record: with blanks around it, or in a list, it still leads there. */
export function readLink(id: unknown): string {
  return toRecordId(normalizeText(id));
}
