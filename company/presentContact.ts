import { isActiveMember } from '@/company/access/commercialAccess';
import { getCurrentUserCompanyId, isFullAccessClient } from '@/company/companyScope';
import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/company/managedAccounts';
import { readRecord } from '@/records/reads';
import { toRecordId } from '@/values/recordIds';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

// Records belong to a company. Whoever stands in their `clientId` has once asked for something, and may have left. So
// administrators' pages and steps take the company's name and its contact from here.

/** What a company is called. Empty where nothing names it. */
export async function readCompanyName(companyId: unknown): Promise<string> {
  const id = toRecordId(companyId);
  const company = id ? await readRecord(`companies/${id}`) : null;
  return firstText(company?.name, company?.companyName);
}

/** What a record says of its company. The oldest have only a `clientId`, or that in both places. */
export interface CompanyLink {
  companyId?: unknown;
  clientId?: unknown;
}

/** Who speaks now for the company that a record names. Null when its people are gone: then what is stored stays. */
export async function readPresentContact(record: CompanyLink): Promise<ClientDirectoryEntry | null> {
  const clientId = toRecordId(record.clientId);
  // Without an id the directory returns every client.
  const [named] = clientId ? (await getVisibleClientDirectory(clientId)).clients : [];
  const stored = toRecordId(record.companyId);
  const companyId = ['', clientId].includes(stored)
    ? firstText(named && getCurrentUserCompanyId(named), clientId)
    : stored;
  if (named && isActiveMember(named) && getCurrentUserCompanyId(named) === companyId) return named;
  if (!companyId) return null;
  const { clients } = await getVisibleClientDirectory();
  const members = clients.filter((entry) => getCurrentUserCompanyId(entry) === companyId);
  return findPresentContact(members, clientId) ?? null;
}

/**
 * Of a company's people whom a record names, while he is active there; else the primary contact, else somebody with full
 * access, else anybody. Those who are switched off come only where nobody is active.
 */
export function findPresentContact<Member extends ClientDirectoryEntry>(
  people: readonly Member[],
  named?: unknown,
): Member | undefined {
  const members = people.filter(({ membershipStatus }) => normalizeWord(membershipStatus) !== 'removed');
  const active = members.filter(isActiveMember);
  const present = active.length > 0 ? active : members;
  return (
    present.find(({ uid }) => uid === normalizeText(named)) ??
    present.find(({ isPrimaryCompanyUser }) => isPrimaryCompanyUser) ??
    present.find(isFullAccessClient) ??
    present[0]
  );
}
