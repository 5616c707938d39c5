import { getCompanyScope } from '@/session/company/companyScope';
import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/session/serverFunctions';
import type { CompanyScope } from '@/session/types';

/** An entry of the directory, with the phone number where the naming rules look for it. */
export type ClientProfile = ClientDirectoryEntry & { phone: string };

export interface ClientAccount {
  /** Null when the directory has no such client. */
  profile: ClientProfile | null;
  scope: CompanyScope;
}

export function toClientProfile(entry: ClientDirectoryEntry): ClientProfile {
  return { ...entry, phone: entry.phoneNumber };
}

/** From the directory and not from his profile: only that leaves out the contact details for who may not see them. */
export async function readClientAccount(uid: string): Promise<ClientAccount> {
  // Without an id the directory would return every client.
  const [entry] = uid ? (await getVisibleClientDirectory(uid)).clients : [];
  return {
    profile: entry ? toClientProfile(entry) : null,
    scope: getCompanyScope({ id: uid, companyId: entry?.companyId }),
  };
}
