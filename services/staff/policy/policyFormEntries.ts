import { DEFAULT_OFFICE_RADIUS_METERS, type OfficeLocation } from '@/services/staff/location/officeLocation';
import type { AttendancePolicy } from '@/services/staff/policy/attendancePolicy';

/** The values in the form for the attendance policy. Numbers that users type are strings. */
export type PolicyEntries = ReturnType<typeof toPolicyEntries>;

export function toPolicyEntries(policy: AttendancePolicy) {
  return {
    expectedStartTime: policy.expectedStartTime,
    expectedEndTime: policy.expectedEndTime,
    clockInGraceMinutes: String(policy.clockInGraceMinutes),
    clockOutGraceMinutes: String(policy.clockOutGraceMinutes),
    earlyClockOutGraceMinutes: String(policy.earlyClockOutGraceMinutes),
    reminderLeadMinutes: String(policy.reminderLeadMinutes),
    workdays: policy.workdays,
    ...toOfficeEntries(policy.officeLocation),
  };
}

export function toOfficeEntries(office: OfficeLocation | null) {
  return {
    /** Null when there is no office. */
    isOfficeActive: office && office.isActive,
    label: office?.label ?? '',
    latitude: String(office?.latitude ?? ''),
    longitude: String(office?.longitude ?? ''),
    radiusMeters: String(office?.radiusMeters ?? DEFAULT_OFFICE_RADIUS_METERS),
  };
}
