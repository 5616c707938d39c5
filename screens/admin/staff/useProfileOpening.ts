import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import type { AttendanceProfileTab } from '@/screens/admin/staff/profile/profileData';
import { readDayKey } from '@/services/staff/attendance/attendanceCalendar';
import type { StaffOption } from '@/services/work/activities/activityReads';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';

export interface ProfileOpening {
  staff: StaffOption;
  firstTab: AttendanceProfileTab;
  /** A new one for each opening, so that the profile starts afresh even for the member who is already shown. */
  key: number;
}

/** Whose profile is open. A notice opens one through the address, or a day, once the roster holds that member. */
export function useProfileOpening(
  staffMembers: StaffOption[] | undefined,
  /** `dayKey` names the day that the notice is about; it is empty when a profile opens. */
  onLink: (staff: StaffOption, dayKey: string) => void,
) {
  const [opening, setOpening] = useState<ProfileOpening | null>(null);
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const staffId = useRecordId('staffId');
  const linkedTab = useRouteParam('profileTab').trim() === 'location' ? 'location' : 'summary';
  const linkedDay = useRouteParam('day').trim();
  const linked = staffMembers?.find(({ id }) => id === staffId);

  function open(staff: StaffOption, firstTab: AttendanceProfileTab = 'summary') {
    setOpening((before) => ({ staff, firstTab, key: (before?.key ?? 0) + 1 }));
  }

  const followLink = useEffectEvent((staff: StaffOption) => {
    // Left in the address, it would open the profile at each return, and a second notice would change nothing.
    navigation.setParams({ staffId: undefined, profileTab: undefined, day: undefined });
    const dayKey = readDayKey(linkedDay) ? linkedDay : '';
    onLink(staff, dayKey);
    if (!dayKey) open(staff, linkedTab);
  });
  useEffect(() => {
    if (!linked) return undefined;
    // The browser's history must have the tab before the sheet adds its own step.
    const timer = setTimeout(() => followLink(linked));
    return () => clearTimeout(timer);
  }, [linked]);

  return { opening, open, close: () => setOpening(null) };
}
