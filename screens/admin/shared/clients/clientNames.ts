import type { DocumentData } from 'firebase/firestore';
import { firstText } from '@/values/text';

// How administrators' pages name a client, from his profile as it is stored.

export function getCompanyName(profile: DocumentData | null): string {
  return firstText(profile?.companyName, profile?.company);
}

export function getPrimaryName(profile: DocumentData | null): string {
  return firstText(getCompanyName(profile), profile?.fullName, profile?.name, profile?.email, 'Client');
}

/** What the first line hasn't said. */
export function getSecondaryLine(profile: DocumentData): string {
  const [company, contact] = [getCompanyName(profile), firstText(profile.fullName, profile.name)];
  const isOther = company !== '' && company.toLowerCase() !== contact.toLowerCase();
  return firstText(isOther ? contact : '', profile.email, profile.phone, 'No details available');
}
