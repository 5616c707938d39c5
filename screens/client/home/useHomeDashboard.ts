import { getClientHomeDashboard } from '@/screens/client/home/homeData';
import { useCompanyLoad } from '@/screens/client/shared/company/useCompanyLoad';
import { GATHERED } from '@/screens/client/shared/delivery/workConcerns';
import { subscribeCompanyScopedRecentCollection } from '@/session/liveSubscriptions';

const FEEDS = {
  // Clients can't listen to projects. The timer that reloads for them brings new documents too.
  projects: {},
  project_schedules: { orderField: 'updatedAt', limitCount: 100 },
  client_notifications: { orderField: 'createdAt', limitCount: 60 },
};

/** The page follows the company's records live, so it needs no reload by hand or when the client returns to it. */
export function useHomeDashboard() {
  return useCompanyLoad(
    ['client-home'],
    ({ scope, profile }) =>
      getClientHomeDashboard(scope.uid, scope.companyId, profile).catch((error: unknown) => {
        console.warn('Failed to load dashboard:', error);
        throw error;
      }),
    {
      ...GATHERED,
      live: (scope, reload, onError) =>
        Object.entries(FEEDS).map(([collection, options]) =>
          subscribeCompanyScopedRecentCollection(
            collection,
            scope,
            reload,
            options,
            (error) => {
              console.warn('Client home realtime skipped:', error);
              onError(error);
            },
            { skipInitial: true },
          ),
        ),
    },
  );
}
