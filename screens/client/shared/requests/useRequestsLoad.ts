import type { QueryKey } from '@tanstack/react-query';
import { subscribeCompanyScopedRecentCollection } from '@/company/companySubscriptions';
import { type CompanyViewer, useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';

/** Loads the requests that a page shows, and reloads them every 30 seconds while the page is visible. */
export function useRequestsLoad<Data>(
  key: QueryKey,
  load: (viewer: CompanyViewer) => Promise<Data>,
  { enabled = true } = {},
) {
  return useCompanyLoad(key, load, {
    enabled,
    live: (scope, reload) => subscribeCompanyScopedRecentCollection('project_requests', scope, reload),
    waitWhileCovered: true,
  });
}
