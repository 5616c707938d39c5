import { type CompanyLoadOptions, useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { getClientExperienceData } from '@/screens/client/shared/experience/experienceData';

/**
 * Loads all of the company's work. The screens that use this hook share the loaded data, so a screen opens immediately if another
 * one has already loaded it. Each screen chooses what triggers a reload.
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
