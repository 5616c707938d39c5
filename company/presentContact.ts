import { type CommercialViewer, isActiveMember } from '@/company/access/commercialAccess';
import { nameCompany } from '@/company/companyRecord';
import { getCurrentUserCompanyId, isFullAccessClient } from '@/company/companyScope';
import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/company/managedAccounts';
import { readRecord } from '@/records/reads';
import { toRecordId } from '@/values/recordIds';
import { normalizeText, normalizeWord } from '@/values/text';

// Records belong to a company. Whoever stands in their `clientId` has once asked for something, and may have left. So
// administrators' pages and steps take the company's name and its contact from here.

export async function readCompanyName(companyId: unknown): Promise<string> {
  const id = toRecordId(companyId);
  return nameCompany(id ? await readRecord(`companies/${id}`) : null);
}

/** What a record says of its company. The oldest have only a `clientId`, or that in both places. */
export interface CompanyLink {
  companyId?: unknown;
  clientId?: unknown;
}

/** Who speaks now for the company that a record names. Null when its people are gone: then what is stored stays. */
export async function readPresentContact(record: CompanyLink): Promise<ClientDirectoryEntry | null> {
  const clientId = toRecordId(record.clientId);
  // Mostly he is there, and the whole directory is long. Without an id it would come at once.
  const { clients } = clientId ? await getVisibleClientDirectory(clientId) : { clients: [] };
  const named = clients.find(
    (person) => isActiveMember(person) && isOf(findCompanyId(record, clients), person),
  );
  return named ?? findPresentContact(await readCompanyPeople(record), clientId) ?? null;
}

/** Everybody who belongs to the company of a record, switched off or not. */
export async function readCompanyPeople(record: CompanyLink): Promise<ClientDirectoryEntry[]> {
  const { clients } = await getVisibleClientDirectory();
  const companyId = findCompanyId(record, clients);
  return clients.filter((person) => isOf(companyId, person) && !isRemoved(person));
}

function findCompanyId(record: CompanyLink, clients: readonly ClientDirectoryEntry[]): string {
  const [companyId, clientId] = [toRecordId(record.companyId), toRecordId(record.clientId)];
  if (companyId && companyId !== clientId) return companyId;
  const person = clients.find(({ uid }) => uid === clientId);
  return person ? getCurrentUserCompanyId(person) : clientId;
}

function isOf(companyId: string, person: ClientDirectoryEntry): boolean {
  return companyId !== '' && getCurrentUserCompanyId(person) === companyId;
}

function isRemoved({ membershipStatus }: CommercialViewer): boolean {
  return normalizeWord(membershipStatus) === 'removed';
}

/**
 * Of a company's people whom a record names, while he is active there; else the primary contact, else somebody with full
 * access, else anybody. Those who are switched off come only where nobody is active.
 */
export function findPresentContact<Member extends CommercialViewer & { isPrimaryCompanyUser: boolean }>(
  people: readonly Member[],
  named?: unknown,
): Member | undefined {
  const members = people.filter((person) => !isRemoved(person));
  const active = members.filter(isActiveMember);
  const present = active.length > 0 ? active : members;
  return (
    present.find(({ uid }) => uid === normalizeText(named)) ??
    present.find(({ isPrimaryCompanyUser }) => isPrimaryCompanyUser) ??
    present.find(isFullAccessClient) ??
    present[0]
  );
}
