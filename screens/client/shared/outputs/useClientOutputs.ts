import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { listClientVisibleOutputs } from '@/screens/client/shared/outputs/clientOutputs';

/** The list of outputs and the page of a single output share the loaded data, so that the page opens immediately. */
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
