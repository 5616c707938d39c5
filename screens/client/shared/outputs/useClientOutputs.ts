import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { listClientVisibleOutputs } from '@/screens/client/shared/outputs/clientOutputs';

/** One load for the list and the page of a single output, which so opens at once. */
export function useClientOutputs(enabled = true) {
  return useCompanyLoad(
    ['client-outputs'],
    ({ scope, profile }) => listClientVisibleOutputs(scope, profile),
    {
      enabled,
      reloadOnFocus: true,
    },
  );
}
