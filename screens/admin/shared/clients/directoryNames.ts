import type { ClientDirectoryEntry } from '@/company/managedAccounts';
import { firstText, normalizeText } from '@/values/text';

/** The name of each client by the id of his account: that of his company, if it has one. */
export type DirectoryNames = ReadonlyMap<string, string>;

export function indexDirectoryNames(entries: readonly ClientDirectoryEntry[]): DirectoryNames {
  return new Map(
    entries.map(({ uid, companyName, fullName, email }) => [uid, firstText(companyName, fullName, email)]),
  );
}

/** The client's name by the directory: most records only have his id, and that of his company, which its founder has too. */
export function findClientName(
  { clientId, companyId }: { clientId?: unknown; companyId?: unknown },
  names: DirectoryNames | undefined,
): string {
  return firstText(names?.get(normalizeText(clientId)), names?.get(normalizeText(companyId)));
}
