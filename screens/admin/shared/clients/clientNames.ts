import { findFullName } from '@/company/profileRecord';
import type { StoredRecords } from '@/records/storedRecords';
import { firstText, normalizeText } from '@/values/text';

// Display names of clients on the administrators' pages, based on the stored profile.

type ProfileLike = StoredRecords['users'];

export function getCompanyName(profile: ProfileLike | null): string {
  return firstText(profile?.companyName, profile?.company);
}

export function getPrimaryName(profile: ProfileLike | null): string {
  return firstText(getCompanyName(profile), findFullName(profile), profile?.email, 'Client');
}

/** The line below the client's name, with a detail that the name doesn't contain. */
export function getSecondaryLine(profile: ProfileLike): string {
  return firstText(getContactBesideCompany(profile), profile.email, profile.phone, 'No details available');
}

/**
 * The line below the client's name in a page's title. It can contain both a name and an e-mail address, unlike `getSecondaryLine`.
 */
export function getSecondaryName(profile: ProfileLike | null, missing: string): string {
  const person = [getContactBesideCompany(profile), normalizeText(profile?.email)].filter(Boolean);
  return firstText(person.join(' - '), profile?.phone, missing);
}

/** Returns the contact's name, or an empty string if `getPrimaryName` already shows it. */
function getContactBesideCompany(profile: ProfileLike | null): string {
  const [company, contact] = [getCompanyName(profile), findFullName(profile)];
  return company !== '' && company.toLowerCase() !== contact.toLowerCase() ? contact : '';
}
