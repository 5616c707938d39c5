import { useEffect, useEffectEvent } from 'react';
import { AppState } from 'react-native';
import { loadDashboard } from '@/screens/staff/dashboard/dashboardData';
import { subscribeAssignedActivities } from '@/services/staff/teams/staffActivities';
import { subscribeStaffNotices } from '@/services/work/notices/staffNoticeReads';
import { loadAgain, useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useReloads } from '@/ui/loading/useReloads';
import { isSameDay } from '@/values/storedTimes';

export type DashboardLoad = ReturnType<typeof useDashboard>;

/** The dashboard's data. They follow activities and notices, and the calendar; coming back to the screen loads nothing. */
export function useDashboard(staffId: string) {
  const key = ['staff-dashboard', staffId];
  const load = useLoad(key, () => loadDashboard(staffId), { enabled: staffId !== '' });
  useLoadFailure(load, 'Load staff tasks error:');
  const reloadQuietly = () => void loadAgain(key);

  // Not the `live` of the load: whom these listen to is known only from its answer.
  const teamIds = (load.data?.teams ?? []).map(({ id }) => id).sort();
  useReloads([staffId, ...teamIds].join('|'), reloadQuietly, {
    gatherMs: 350,
    live: (signal) =>
      staffId
        ? [...subscribeAssignedActivities(staffId, teamIds, signal), subscribeStaffNotices(staffId, signal)]
        : null,
  });

  // A phone keeps the app open over night.
  const catchUpWithCalendar = useEffectEvent(() => {
    if (load.data && !isSameDay(load.data.asOf, new Date())) reloadQuietly();
  });
  useEffect(() => {
    const listener = AppState.addEventListener('change', (state) => {
      if (state === 'active') catchUpWithCalendar();
    });
    return () => listener.remove();
  }, []);

  return { ...load, reloadQuietly };
}
