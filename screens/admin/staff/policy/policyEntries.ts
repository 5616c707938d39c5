import { DEFAULT_OFFICE_RADIUS_METERS, type OfficeLocation } from '@/services/staff/location/officeLocation';
import { normalizeAttendancePolicy, type AttendancePolicy } from '@/services/staff/policy/attendancePolicy';
import { readNumber } from '@/values/recordShape';

export const MINUTE_FIELDS = [
  {
    name: 'clockInGraceMinutes',
    label: 'Clock-in Grace Period (minutes)',
    hint: 'Staff are marked late after start time + this grace.',
  },
  {
    name: 'clockOutGraceMinutes',
    label: 'Missing Clock-out Grace Period (minutes)',
    hint: 'Missing clock-out triggered after closing time + this grace.',
  },
  {
    name: 'earlyClockOutGraceMinutes',
    label: 'Early Clock-out Grace Period (minutes)',
    hint: 'Early clock-out triggered when clock-out is before closing time minus this grace.',
  },
  {
    name: 'reminderLeadMinutes',
    label: 'Reminder Before Closing (minutes)',
    hint: 'Staff are reminded to clock out this many minutes before closing.',
  },
] as const;

/** The policy as the editor holds it: every number as the text that was typed. */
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

/** What is stored of the entries. Nothing is refused: what makes no sense is replaced or held within its bounds. */
export function toPolicyToSave(entries: PolicyEntries, stored: AttendancePolicy): AttendancePolicy {
  const office = {
    isActive: entries.isOfficeActive,
    label: entries.label,
    latitude: readTypedNumber(entries.latitude),
    longitude: readTypedNumber(entries.longitude),
    radiusMeters: readTypedCount(entries.radiusMeters) || DEFAULT_OFFICE_RADIUS_METERS,
  };
  return normalizeAttendancePolicy({
    ...stored,
    ...entries,
    ...Object.fromEntries(MINUTE_FIELDS.map(({ name }) => [name, readTypedCount(entries[name]) ?? 0])),
    officeLocation: entries.isOfficeActive === null ? null : office,
  });
}

/** Metres and minutes are whole, so a mark before three digits divides thousands: "1,000" is not 1. */
function readTypedCount(text: string): number | null {
  return readTypedNumber(text.trim().replace(/^([1-9]\d{0,2})[,.\s](\d{3})$/, '$1$2'));
}

/** Null for an empty field, never 0. Many keypads have a comma for the decimal point. */
function readTypedNumber(text: string): number | null {
  return text.trim() ? readNumber(Number(text.replace(',', '.'))) : null;
}
