import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { getInitials } from '@/values/initials';
import { firstText } from '@/values/text';

/** Returns the text of the profile card: who is signed in, and for which company. */
export function describeIdentity({ account, profile, scope }: CompanyViewer) {
  const name = firstText(profile?.companyName, profile?.fullName, account?.email, 'Tavrel Client');
  const phone = firstText(profile?.phoneNumber, profile?.phone, 'Not provided');
  return {
    name,
    initials: getInitials(name),
    access: scope.companyId === scope.uid ? 'Primary company account' : 'Company workspace access',
    email: firstText(profile?.email, account?.email, 'No email available'),
    contact: `${firstText(profile?.fullName, 'Primary contact')} - ${phone}`,
  };
}
