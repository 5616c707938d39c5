import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { toFormerMember } from '@/screens/admin/staff/attendance/attendanceTable';
import type { AttendanceProfileTab } from '@/screens/admin/staff/profile/profileData';
import { readDayKey } from '@/services/staff/attendance/attendanceCalendar';
import type { StaffOption } from '@/services/work/activities/activityReads';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';

export interface ProfileOpening {
  staff: StaffOption;
  firstTab: AttendanceProfileTab;
  /** Empty for the one that matters most. */
  dayKey: string;
  /** A new one for each opening, so that the profile starts afresh even for the member who is already shown. */
  key: number;
}

/**
 * Whose profile is open. A notice opens one through the address, or a day, once the staff are known. The days of somebody who
 * has left stand in his profile alone.
 */
export function useProfileOpening(
  /** With those who have left. */
  people: StaffOption[] | undefined,
  /** `dayKey` names the day that the notice is about; it is empty when it is about none. */
  onLink: (staff: StaffOption, dayKey: string) => void,
) {
  const [opening, setOpening] = useState<ProfileOpening | null>(null);
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const staffId = useRecordId('staffId');
  const linkedTab = useRouteParam('profileTab').trim() === 'location' ? 'location' : 'summary';
  const linkedDay = useRouteParam('day').trim();
  const linkedId = people ? staffId : '';

  function open(staff: StaffOption, firstTab: AttendanceProfileTab = 'summary', dayKey = '') {
    setOpening((before) => ({ staff, firstTab, dayKey, key: (before?.key ?? 0) + 1 }));
  }

  const followLink = useEffectEvent(() => {
    const staff = people?.find(({ id }) => id === linkedId) ?? toFormerMember(linkedId);
    // Left in the address, it would open the profile at each return, and a second notice would change nothing.
    navigation.setParams({ staffId: undefined, profileTab: undefined, day: undefined });
    const dayKey = readDayKey(linkedDay) ? linkedDay : '';
    onLink(staff, dayKey);
    if (!dayKey) open(staff, linkedTab);
    else if (!staff.isActive) open(staff, 'trend', dayKey);
  });
  useEffect(() => {
    if (!linkedId) return undefined;
    // The browser's history must have the tab before the sheet adds its own step.
    const timer = setTimeout(() => followLink());
    return () => clearTimeout(timer);
  }, [linkedId]);

  return { opening, open, close: () => setOpening(null) };
}
