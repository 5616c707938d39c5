import { nameCompany } from '@/company/companyRecord';
import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/company/managedAccounts';
import { recordsIn } from '@/records/places';
import { readRecords } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { firstText, normalizeText } from '@/values/text';

export interface CompanyDirectory {
  clients: readonly ClientDirectoryEntry[];
  /** Also those whose people are gone. Empty for who may not list them. */
  companies: readonly Row<'companies'>[];
}

/** `mayViewClients` says whether the administrator may list companies. Every one of them gets the people's names. */
export async function readCompanyDirectory(mayViewClients: boolean): Promise<CompanyDirectory> {
  const [{ clients }, companies] = await Promise.all([
    getVisibleClientDirectory(),
    mayViewClients ? readRecords(recordsIn('companies')) : [],
  ]);
  return { clients, companies };
}

/** What each company is called, by its own id and by those of its people. */
export type DirectoryNames = ReadonlyMap<string, string>;

export function indexDirectoryNames({ clients, companies }: CompanyDirectory): DirectoryNames {
  return new Map([
    ...clients.map(({ uid, companyName, fullName, email }) => [uid, firstText(companyName, fullName, email)]),
    ...clients.flatMap(({ companyId, companyName }) =>
      companyId && companyName ? [[companyId, companyName]] : [],
    ),
    ...companies.map((company) => [company.id, nameCompany(company)]),
  ] as [string, string][]);
}

/** What the company of a record is called. The oldest records only have the id of one of its people. */
export function findClientName(
  { clientId, companyId }: { clientId?: unknown; companyId?: unknown },
  names: DirectoryNames | undefined,
): string {
  return firstText(names?.get(normalizeText(companyId)), names?.get(normalizeText(clientId)));
}
