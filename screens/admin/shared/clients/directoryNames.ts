import type { CompanyDirectory } from '@/company/managedAccounts';
import { firstText, normalizeText } from '@/values/text';

/** What each company is called, by its own id and by those of its people. */
export type DirectoryNames = ReadonlyMap<string, string>;

export function indexDirectoryNames({ clients, companies }: CompanyDirectory): DirectoryNames {
  return new Map([
    ...clients.map(({ uid, companyName, fullName, email }) => [uid, firstText(companyName, fullName, email)]),
    ...clients.flatMap(({ companyId, companyName }) =>
      companyId && companyName ? [[companyId, companyName]] : [],
    ),
    ...companies.map(({ id, name }) => [id, name]),
  ] as [string, string][]);
}

/** What the company of a record is called. The oldest records only have the id of one of its people. */
export function findClientName(
  { clientId, companyId }: { clientId?: unknown; companyId?: unknown },
  names: DirectoryNames | undefined,
): string {
  return firstText(names?.get(normalizeText(companyId)), names?.get(normalizeText(clientId)));
}
