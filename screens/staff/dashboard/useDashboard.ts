import { loadDashboard } from '@/screens/staff/dashboard/dashboardData';
import { subscribeStaffNotices } from '@/services/communication/notices/staffNoticeReads';
import { subscribeAssignedActivities } from '@/services/staff/teams/staffActivities';
import { loadAgain, useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useReloads } from '@/ui/loading/useReloads';

export type DashboardLoad = ReturnType<typeof useDashboard>;

/** The dashboard's data. It is loaded again when activities, notices or the day change, not on coming back to it. */
export function useDashboard(staffId: string) {
  const key = ['staff-dashboard', staffId];
  const load = useLoad(key, () => loadDashboard(staffId), { enabled: staffId !== '' });
  useLoadFailure(load, 'Load staff tasks error:');
  const reloadQuietly = () => void loadAgain(key);

  // Not given to the load as its `live`: which teams to listen to is known only from the loaded data.
  const teamIds = (load.data?.teams ?? []).map(({ id }) => id).sort();
  useReloads([staffId, ...teamIds].join('|'), reloadQuietly, {
    gatherMs: 350,
    live: (signal) =>
      staffId
        ? [...subscribeAssignedActivities(staffId, teamIds, signal), subscribeStaffNotices(staffId, signal)]
        : null,
  });

  return { ...load, reloadQuietly };
}
