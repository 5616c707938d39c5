import { answersForCompany, canApproveQuotation } from '@/company/access/commercialAccess';
import { getCompanyScopedCollectionRows } from '@/company/companyRows';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';

/** For members who can't open a quotation's files. */
export function describeFileAccess(hasAnswerer: boolean): string {
  return hasAnswerer
    ? 'Your company contact can open quote files.'
    : 'Nobody in your company can open quote files at the moment.';
}

/** Whether the member himself or a colleague can answer their company's quotations, as far as that can be told. */
export async function hasQuotationAnswerer({
  scope,
  profile,
}: Pick<CompanyViewer, 'scope' | 'profile'>): Promise<boolean> {
  if (canApproveQuotation(profile)) return true;
  try {
    return (await getCompanyScopedCollectionRows('company_members', scope)).some(answersForCompany);
  } catch (error) {
    console.warn('Company members read skipped:', error);
    return true;
  }
}
