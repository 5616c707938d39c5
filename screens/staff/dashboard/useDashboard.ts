import { loadDashboard } from '@/screens/staff/dashboard/dashboardData';
import { subscribeStaffNotices } from '@/services/communication/notices/staffNoticeReads';
import { subscribeAssignedActivities } from '@/services/staff/teams/staffActivities';
import { loadAgain, useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useReloads } from '@/ui/loading/useReloads';

export type DashboardLoad = ReturnType<typeof useDashboard>;

/** Loads the dashboard's data, and loads it again when the staff member's activities or notices change. */
export function useDashboard(staffId: string) {
  const key = ['staff-dashboard', staffId];
  const load = useLoad(key, () => loadDashboard(staffId), { enabled: staffId !== '' });
  useLoadFailure(load, 'Load staff tasks error:');
  const reloadQuietly = () => void loadAgain(key);

  // These subscriptions can't be passed to `useLoad` as `live`, because they depend on the loaded teams.
  const teamIds = (load.data?.teams ?? []).map(({ id }) => id).sort();
  useReloads([staffId, ...teamIds].join('|'), reloadQuietly, {
    debounceMs: 350,
    live: (signal) =>
      staffId
        ? [...subscribeAssignedActivities(staffId, teamIds, signal), subscribeStaffNotices(staffId, signal)]
        : null,
  });

  return { ...load, reloadQuietly };
}
