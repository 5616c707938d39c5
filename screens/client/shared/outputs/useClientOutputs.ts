import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { listClientVisibleOutputs } from '@/screens/client/shared/outputs/clientOutputs';

/** Loads all deliverables. The list and the details pages share this data, so that a details page opens immediately. */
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
