import type { QueryFacts, RuleContext } from '@/backend/access/rules';
import type { Fields, RecordReader, StoredRecord } from '@/backend/records';
import { readClientAccessTier } from '@/company/access/accessTiers';
import type { AdminPermissionKey, AdminPermissionSet } from '@/company/access/adminPermissionKeys';
import { ALL_ADMIN_PERMISSIONS, normalizeAdminPermissions } from '@/company/access/adminPermissions';
import { canViewCommercialData } from '@/company/access/commercialAccess';
import type { ClientAccessTier } from '@/company/people';
import { lookUp } from '@/values/lookUp';
import { toRecordId } from '@/values/recordIds';
import { normalizeEmail, normalizeText } from '@/values/text';

/** A profile as far as rights depend on it. */
export interface Person {
  id: string;
  /** "admin", "staff" or "client"; any other stored text opens nothing. */
  role: string;
  /** Of clients: the company whose records are theirs. The empty text for everybody else. */
  companyId: string;
  clientAccessTier: ClientAccessTier;
  /** False for removed members too. */
  isActive: boolean;
  isPrimaryCompanyUser: boolean;
  /** The whole stored record. */
  data: Fields;
}

/** Null when nobody is signed in or the account has no profile yet. */
export function findPerson(records: RecordReader, uid: string | null | undefined): Person | null {
  const record = uid ? records.get(`users/${uid}`) : null;
  return record && toPerson(record.id, record.data);
}

export function toPerson(id: string, data: Fields): Person {
  const role = typeof data.role === 'string' && data.role ? data.role : 'client';
  const isClient = role === 'client';
  const companyId = isClient ? normalizeText(data.companyId) || id : '';
  return {
    id,
    role,
    companyId,
    clientAccessTier: readClientAccessTier(data.clientAccessTier),
    isActive: data.isActive !== false && data.membershipStatus !== 'removed',
    isPrimaryCompanyUser:
      typeof data.isPrimaryCompanyUser === 'boolean'
        ? data.isPrimaryCompanyUser
        : isClient && companyId === id,
    data,
  };
}

export interface AdminRights {
  isSuperAdmin: boolean;
  /** All of them for a super administrator, whatever is stored. */
  permissions: AdminPermissionSet;
  isActive: boolean;
}

/** Null for everybody who isn't an administrator. One without an access record holds every permission. */
export function findAdminRights(records: RecordReader, uid: string | null | undefined): AdminRights | null {
  const person = findPerson(records, uid);
  if (person?.role !== 'admin') return null;
  const access = records.get(`admin_access/${person.id}`)?.data;
  const isSuper = (access ? access.tier : person.data.adminTier) === 'super_admin';
  return {
    isSuperAdmin: isSuper,
    permissions: isSuper || !access ? ALL_ADMIN_PERMISSIONS : normalizeAdminPermissions(access.permissions),
    isActive: person.data.isActive !== false && access?.isActive !== false,
  };
}

/** Whether this is an active administrator who holds one of these permissions; without any named, any will do. */
export function isAdminWith(
  records: RecordReader,
  uid: string | null | undefined,
  ...anyOf: AdminPermissionKey[]
): boolean {
  const rights = findAdminRights(records, uid);
  return (
    rights !== null && rights.isActive && (anyOf.length === 0 || anyOf.some((key) => rights.permissions[key]))
  );
}

// What the rules say about whoever sends a request. Nobody is any of this without being signed in.

export function isSelf({ caller }: RuleContext, uid: unknown): boolean {
  return caller !== null && caller.uid === uid;
}

/** An active one, whatever he may do. `administrators.ts` tells what that is. */
export function isAdmin({ caller, records }: RuleContext): boolean {
  return isAdminWith(records, caller?.uid);
}

export function isSuperAdmin({ caller, records }: RuleContext): boolean {
  const rights = findAdminRights(records, caller?.uid);
  return rights !== null && rights.isActive && rights.isSuperAdmin;
}

/** An active one: whoever has been switched off is no staff any more. */
export function isStaff({ caller, records }: RuleContext): boolean {
  const person = findPerson(records, caller?.uid);
  return person?.role === 'staff' && person.isActive;
}

/** What the app writes in place of a name that it doesn't know, by the role of its owner. */
const NO_NAMES: Record<string, string[]> = {
  client: ['Client'],
  staff: ['Staff', 'Staff User'],
  admin: ['Admin', 'Tavrel Admin'],
};

/** What the app calls whoever sends a request: members also write in their company's name. */
export function getOwnNames({ caller, records }: RuleContext): string[] {
  const person = findPerson(records, caller?.uid);
  const { fullName, name, companyName, email } = person?.data ?? {};
  const own = [fullName, name, companyName, email, caller?.name, caller?.email].map(normalizeText);
  return ['', ...own, ...(lookUp(NO_NAMES, person?.role ?? '') ?? [])];
}

/** Whether a record names nobody else. */
export function isOwnName(context: RuleContext, name: unknown): boolean {
  return getOwnNames(context).includes(normalizeText(name));
}

export function isOwnEmail({ caller, records }: RuleContext, email: unknown): boolean {
  const stored = findPerson(records, caller?.uid)?.data.email;
  return ['', caller?.email, stored].map(normalizeEmail).includes(normalizeEmail(email));
}

/** The caller when he is a client. Inactive and removed members still read what isn't commercial. */
export function findClient({ caller, records }: RuleContext): Person | null {
  const person = findPerson(records, caller?.uid);
  return person?.role === 'client' ? person : null;
}

/** Inactive and removed members write nothing but their own profile, read marks and audit events. */
export function isActiveClient(context: RuleContext): boolean {
  return findClient(context)?.isActive === true;
}

export function isMember(context: RuleContext, companyId: unknown): boolean {
  const client = findClient(context);
  return client !== null && client.companyId === companyId;
}

export function isActiveMember(context: RuleContext, companyId: unknown): boolean {
  return isMember(context, companyId) && isActiveClient(context);
}

/** Whoever may see amounts, quotations and bills, and answer them. */
export function isFullAccessMember(context: RuleContext, companyId: unknown): boolean {
  return isMember(context, companyId) && canViewCommercialData(findClient(context)?.data);
}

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

/** Where the work and the talks lie that a record can name. */
const LINKS: [field: string, collection: string][] = [
  ['requestId', 'project_requests'],
  ['projectId', 'projects'],
  ['taskId', 'project_schedules'],
  ['concernId', 'client_concerns'],
  ['clientMessageId', 'client_admin_messages'],
];

/**
 * Whether a client speaks of nobody else's work: what he reports shows beside the work that it names. His older work can
 * name a company that his profile doesn't.
 */
export function isOwnWork(context: RuleContext, record: Fields): boolean {
  const { records } = context;
  const client = findClient(context);
  const work = LINKS.flatMap(([field, collection]) => {
    const id = readLink(record[field]);
    const linked = id ? records.get(`${collection}/${id}`) : null;
    return linked ? [linked.data] : [];
  });
  // Work phases lie under their projects.
  const [projectId, jobId] = [readLink(record.projectId), readLink(record.jobId)];
  return (
    work.every((linked) => isCompanyWork(context, linked)) &&
    (!jobId ||
      (projectId !== '' && records.get(`projects/${projectId}/jobs/${jobId}`) !== null) ||
      // It may have been deleted since.
      work.some((linked) => readLink(linked.jobId) === jobId)) &&
    isColleague(context, record.clientId) &&
    (!record.companyId ||
      [client?.id, client?.companyId, ...work.map(({ companyId }) => companyId)].includes(record.companyId))
  );
}

/** The oldest work knows only the colleague who asked for it. The whole company sees that too. */
export function isCompanyWork(context: RuleContext, work: Fields): boolean {
  const owner = findPerson(context.records, readLink(work.clientId));
  return isOwnRecord(context, work) || (!work.companyId && isMember(context, owner?.companyId));
}

/** An id as the app takes it from a record: with blanks around it, or in a list, it still leads there. */
function readLink(id: unknown): string {
  return toRecordId(normalizeText(id));
}

/** Nobody in particular counts too, and so does somebody whose account has been deleted. */
export function isColleague({ caller, records }: RuleContext, uid: unknown): boolean {
  const homeOf = (id: string) => {
    const profile = records.get(`users/${id}`)?.data;
    return profile && (normalizeText(profile.companyId) || id);
  };
  const id = readLink(uid);
  const home = id && homeOf(id);
  return !home || home === homeOf(caller?.uid ?? '');
}

/** Whether a record is the client's own and he may see what is commercial about it, and answer it. */
export function ownsWithFullAccess(context: RuleContext, record: Fields): boolean {
  return isOwnRecord(context, record) && isFullAccessMember(context, findClient(context)?.companyId);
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
