import type { AttendanceDayDetail, AttendanceTable } from '@/screens/admin/staff/attendance/attendanceTable';
import { getLatestAttendanceFollowUp } from '@/services/staff/followUps/followUpHistory';
import {
  formatAttendanceLocationEvidenceLine,
  formatDistanceMeters,
} from '@/services/staff/location/locationLabels';
import { toCsv, type CsvValue } from '@/values/csv';

const COLUMNS: Record<string, (detail: AttendanceDayDetail) => CsvValue> = {
  'Staff Name': ({ staff }) => staff.displayName,
  'Staff Email': ({ staff }) => staff.email,
  Date: ({ day }) => day.dayKey,
  'Attendance Status': ({ status }) => status.label,
  'Clock-In Time': ({ status }) => omitPlaceholder('Not recorded', status.clockInLabel),
  'Clock-Out Time': ({ status }) => omitPlaceholder('Not recorded', status.clockOutLabel),
  'Clock-In Location': ({ record }) => formatAttendanceLocationEvidenceLine(record?.clockInLocationAudit),
  'Clock-In Distance': ({ record }) => formatDistanceMeters(record?.clockInLocationAudit?.distanceMeters),
  'Clock-Out Location': ({ record }) => formatAttendanceLocationEvidenceLine(record?.clockOutLocationAudit),
  'Clock-Out Distance': ({ record }) => formatDistanceMeters(record?.clockOutLocationAudit?.distanceMeters),
  Duration: ({ status }) => omitPlaceholder('Pending / incomplete', status.durationLabel),
  'Late Flag': ({ status }) => status.isLateClockIn,
  'Early Clock-Out Flag': ({ status }) => status.isEarlyClockOut,
  'Missing Clock-Out Flag': ({ status }) => status.isMissingClockOut,
  'Absent Flag': ({ status }) => status.countsAsAbsent,
  'Excused Flag': ({ status }) => status.isExcused,
  'Clock-Out Note': ({ record }) => record?.clockOutNote,
  'Issue Tags': ({ record }) => record?.issueTags.join(', '),
  'Admin Follow-Up Status': ({ record }) => getLatestAttendanceFollowUp(record)?.title,
  'Follow-Up Action Taken': ({ record }) => getLatestAttendanceFollowUp(record)?.note,
  'Follow-Up Timestamp': ({ record }) => getLatestAttendanceFollowUp(record)?.createdAt,
};

/** Returns a CSV file with one row for each staff member and day of the month. */
export function buildAttendanceCsv({ cards }: AttendanceTable): string {
  const cells = Object.values(COLUMNS);
  const rows = cards.flatMap(({ days }) => days.map((detail) => cells.map((cell) => cell(detail))));
  return toCsv([Object.keys(COLUMNS), ...rows]);
}

function omitPlaceholder(placeholder: string, label: string): string {
  return label === placeholder ? '' : label;
}
