import { serverTimestamp } from 'firebase/firestore';
import { isActiveMember } from '@/session/access/commercialAccess';
import { getCurrentUserCompanyId } from '@/session/company/companyScope';
import { REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { changeProfile } from '@/session/profiles';
import type { AppUserProfile } from '@/session/types';
import { changeRecords } from '@/session/writes';
import { firstText, textOrNull } from '@/values/text';

/** As typed. */
export interface ContactDetails {
  companyName: string;
  fullName: string;
  phoneNumber: string;
}

const NAMELESS = 'Tavrel Client';

/** Stores contact details in a client's profile and, if he is an active member, in his company's record. */
export async function saveContactDetails(
  account: { uid: string; email: string | null },
  profile: AppUserProfile | null,
  details: ContactDetails,
): Promise<void> {
  await changeProfile(account.uid, toProfileFields(details));
  if (!isActiveMember(profile)) return;

  const company = recordAt(`companies/${getCurrentUserCompanyId(profile, account.uid)}`);
  await changeRecords(async (transaction) => {
    const stored = (await transaction.get(company)).data();
    const known = {
      // A member whose profile has no company name must not rename the company.
      name: firstText(profile?.companyName, stored?.name, NAMELESS),
      fullName: profile?.fullName,
      email: firstText(profile?.email, account.email),
    };
    transaction.set(company, toCompanyFields(details, known), { merge: true });
    return { result: null, mark: REPEATABLE };
  });
}

export function toProfileFields({ companyName, fullName, phoneNumber }: ContactDetails) {
  const phone = textOrNull(phoneNumber);
  return {
    companyName: textOrNull(companyName),
    fullName: firstText(fullName, companyName, NAMELESS),
    phoneNumber: phone,
    phone,
  };
}

/** What was left empty stays as it is known. */
export function toCompanyFields(
  { companyName, fullName, phoneNumber }: ContactDetails,
  known: { name: string; fullName: string | undefined; email: string },
) {
  return {
    name: firstText(companyName, known.name),
    primaryContactName: firstText(fullName, known.fullName) || null,
    primaryContactEmail: known.email || null,
    primaryContactPhone: textOrNull(phoneNumber),
    status: 'active',
    updatedAt: serverTimestamp(),
  };
}
