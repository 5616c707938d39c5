import { type CompanyLoadOptions, useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { getClientExperienceData } from '@/screens/client/shared/experience/experienceData';

/**
 * The company's whole work. All screens that ask for it share one load, so each opens with what another has shown; which
 * signals reload it is each one's own business.
 */
export function useClientExperience(options?: CompanyLoadOptions) {
  return useCompanyLoad(
    ['client-experience'],
    ({ scope, profile }) =>
      getClientExperienceData(scope.uid, scope.companyId, profile).catch((error: unknown) => {
        console.warn('Client projects load error:', error);
        throw error;
      }),
    options,
  );
}
