import { normalizeCollaborationAttachments } from '@/records/files/attachmentRecords';
import { toMonthKey } from '@/services/staff/attendance/attendanceCalendar';
import { normalizeAttendanceIssueTags } from '@/services/staff/attendance/issueTags';
import { readFollowUpHistory } from '@/services/staff/followUps/followUpHistory';
import type { AttendanceLocationAudit } from '@/services/staff/location/locationAudit';
import { readFlag, readMap, readRecordShape, type Loosely, type RecordOf } from '@/values/recordShape';
import { toDateByMillis } from '@/values/storedTimes';
import { normalizeText, normalizeWord, textOrNull, type OptionalText } from '@/values/text';

export const ATTENDANCE_COLLECTION = 'staff_attendance';

/** Kept as it is stored: `locationLabels.ts` also reads fields that only older checks have. */
const readAudit = readMap((audit): Loosely<AttendanceLocationAudit> => audit);

const EXCUSE = {
  excused: readFlag,
  excusedReason: textOrNull,
  excusedAt: toDateByMillis,
  excusedByUid: textOrNull,
  excusedByName: textOrNull,
};

/** What the staff member answers. The next question clears all of it. */
const EXPLANATION = {
  staffExplanation: textOrNull,
  staffExplanationNote: textOrNull,
  staffExplanationAt: toDateByMillis,
  staffExplanationByUid: textOrNull,
  staffExplanationByName: textOrNull,
  staffExplanationTags: normalizeAttendanceIssueTags,
};

const DAY = {
  staffId: textOrNull,
  staffName: textOrNull,
  dayKey: textOrNull,
  monthKey: textOrNull,
  clockInAt: toDateByMillis,
  clockOutAt: toDateByMillis,
  clockInLocationAudit: readAudit,
  clockOutLocationAudit: readAudit,
  clockOutNote: textOrNull,
  clockOutAttachments: normalizeCollaborationAttachments,
  issueTags: normalizeAttendanceIssueTags,

  ...EXCUSE,

  explanationRequestedAt: toDateByMillis,
  /** The administrator's name, else his id. */
  explanationRequestedBy: textOrNull,
  explanationRequestMessage: textOrNull,
  /** Ask `getAttendanceFollowUpStatus`: older days lack it. */
  attendanceFollowUpStatus: textOrNull,
  explanationStatus: textOrNull,
  ...EXPLANATION,
  adminResolutionStatus: textOrNull,
  adminResolutionNote: textOrNull,
  adminResolvedAt: toDateByMillis,
  adminResolvedByUid: textOrNull,
  adminResolvedByName: textOrNull,
  followUpHistory: readFollowUpHistory,

  createdAt: toDateByMillis,
  updatedAt: toDateByMillis,
};

/** One staff member's day. How it is judged ("Present", "Absent") isn't stored: ask `resolveAttendanceStatus`. */
export interface AttendanceRecord extends RecordOf<typeof DAY> {
  id: string;
  /** The last step; null on a day that only an administrator has acted on. */
  status: 'clocked_in' | 'clocked_out' | 'excused' | null;
}

declare module '@/records/storedRecords' {
  interface StoredRecords {
    staff_attendance: Loosely<AttendanceRecord>;
  }
}

/** A day as its rules take it; none for a day without a record. */
export type AttendanceLike = Loosely<AttendanceRecord> | null | undefined;

export function buildAttendanceRecordId(staffId: string, dayKey: string): string {
  return `${normalizeText(staffId)}_${normalizeText(dayKey)}`;
}

export function cleanAttendanceRecord(stored: { id: string; status?: unknown }): AttendanceRecord {
  const day = readRecordShape(DAY, stored);
  const step = normalizeWord(stored.status);
  const status = step === 'clocked_out' || step === 'excused' ? step : day.clockInAt && 'clocked_in';
  return { ...day, id: stored.id, status };
}

/** Every field of a day on which nothing has happened yet, except the two times of the record: its writer adds them. */
export function buildEmptyDay(day: { staffId: string; staffName?: OptionalText; dayKey: string }) {
  const { staffId, staffName, dayKey } = day;
  const known = {
    staffId,
    staffName,
    dayKey,
    monthKey: toMonthKey(dayKey),
    attendanceFollowUpStatus: 'none',
  };
  return { ...readRecordShape(DAY, known), status: null };
}

/** The fields of an excuse after a clock-in or a rejection has withdrawn it. */
export const NO_EXCUSE = readRecordShape(EXCUSE, {});

/** And those of an explanation before it is given. */
export const NO_EXPLANATION = readRecordShape(EXPLANATION, {});
