import { type CompanyLoadOptions, useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { getClientExperienceData } from '@/screens/client/shared/experience/experienceData';

/**
 * Loads the company's `ClientExperienceData`. Several pages share this data, so only the first one has to wait for it. Each page
 * chooses what triggers a reload.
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
