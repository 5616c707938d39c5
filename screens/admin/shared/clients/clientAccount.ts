import { getCompanyScope, type CompanyScope } from '@/company/companyScope';
import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/company/managedAccounts';

/** An entry of the directory, with the phone number where the naming rules look for it. */
export type ClientProfile = ClientDirectoryEntry & { phone: string };

export interface ClientAccount {
  profile: ClientProfile;
  scope: CompanyScope;
}

export function toClientProfile(entry: ClientDirectoryEntry): ClientProfile {
  return { ...entry, phone: entry.phoneNumber };
}

/**
 * From the directory and not from his profile: only that leaves out the contact details for who may not see them. Null when
 * there is no such client.
 */
export async function readClientAccount(uid: string): Promise<ClientAccount | null> {
  // Without an id the directory would return every client.
  const [entry] = uid ? (await getVisibleClientDirectory(uid)).clients : [];
  if (!entry) return null;
  return {
    profile: toClientProfile(entry),
    scope: getCompanyScope({ id: uid, companyId: entry.companyId }),
  };
}
