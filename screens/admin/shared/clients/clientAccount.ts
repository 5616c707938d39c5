import { getCompanyScope, type CompanyScope } from '@/company/companyScope';
import type { ClientDirectoryEntry } from '@/company/managedAccounts';
import { type CompanyLink, readCompanyName, readPresentContact } from '@/company/presentContact';
import { firstText } from '@/values/text';

/** An entry of the directory, with the phone number where the naming rules look for it. */
export type ClientProfile = ClientDirectoryEntry & { phone: string };

export interface ClientAccount {
  profile: ClientProfile;
  scope: CompanyScope;
}

export function toClientProfile(entry: ClientDirectoryEntry): ClientProfile {
  return { ...entry, phone: entry.phoneNumber };
}

/** Stands for the contact of a company whose people are gone. */
export function toEmptyProfile(companyId: string, companyName: string): ClientProfile {
  return {
    uid: companyId,
    role: 'client',
    fullName: '',
    email: '',
    phoneNumber: '',
    phone: '',
    companyId,
    companyName,
    clientAccessTier: 'restricted_access',
    isPrimaryCompanyUser: false,
    isActive: false,
    membershipStatus: '',
    status: 'Inactive',
  };
}

/**
 * The company of a record, or of an address that names it by its own id or by that of one of its people, with whoever speaks
 * for it now. From the directory and not from his profile: only that leaves out the contact details for who may not see them.
 * Null when there is no such client.
 */
export async function readClientAccount(link: CompanyLink): Promise<ClientAccount | null> {
  const companyId = firstText(link.companyId, link.clientId);
  const contact = await readPresentContact(link);
  const companyName = contact ? '' : await readCompanyName(companyId);
  if (!contact && !companyName) return null;
  const profile = contact ? toClientProfile(contact) : toEmptyProfile(companyId, companyName);
  return { profile, scope: getCompanyScope({ id: profile.uid, companyId: profile.companyId }) };
}
