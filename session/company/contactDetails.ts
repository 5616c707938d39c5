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

/** Stores them in a client's profile and, as long as he is an active member, as his company's contact. */
export async function saveContactDetails(
  account: { uid: string; email: string | null },
  profile: AppUserProfile | null,
  { companyName, fullName, phoneNumber }: ContactDetails,
): Promise<void> {
  const phone = textOrNull(phoneNumber);
  await changeProfile(account.uid, {
    companyName: textOrNull(companyName),
    fullName: firstText(fullName, companyName, NAMELESS),
    phoneNumber: phone,
    phone,
  });
  if (!isActiveMember(profile)) return;

  const company = recordAt(`companies/${getCurrentUserCompanyId(profile, account.uid)}`);
  await changeRecords(async (transaction) => {
    const stored = (await transaction.get(company)).data();
    const contact = {
      // A member whose profile names no company must not rename it.
      name: firstText(companyName, profile?.companyName, stored?.name, NAMELESS),
      primaryContactName: firstText(fullName, profile?.fullName) || null,
      primaryContactEmail: firstText(profile?.email, account.email) || null,
      primaryContactPhone: phone,
      status: 'active',
      updatedAt: serverTimestamp(),
    };
    transaction.set(company, contact, { merge: true });
    return { result: null, mark: REPEATABLE };
  });
}
