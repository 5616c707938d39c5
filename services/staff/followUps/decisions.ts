import { serverTimestamp } from 'firebase/firestore';
import { readDayAgain } from '@/services/staff/attendance/attendanceReads';
import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import {
  buildDecision,
  buildExcuse,
  linkChange,
  RESOLUTIONS,
  type AttendanceResolution,
  type DayChange,
} from '@/services/staff/followUps/followUpChanges';
import {
  answerInThread,
  auditFollowUp,
  changeDay,
  expectDayAsShown,
  openDayAsAdmin,
  type AdminFollowUpInput,
} from '@/services/staff/followUps/followUpSteps';
import { STAFF_ROUTES } from '@/services/staff/staffRoutes';
import { markThreadNoticesRead } from '@/services/staff/threads/adminActions';
import { writeStaffNotice } from '@/services/work/notices/createNotice';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

// How an administrator decides on a day. The day and the staff member's notice are stored together.

/** Returns the day. The staff member is told only when the day has a thread. */
export async function markStaffAttendanceExcused(
  input: AdminFollowUpInput & { reason: string },
): Promise<AttendanceRecord> {
  const reason = normalizeText(input.reason);
  if (!reason) throw new Error('Add a reason before marking this day as excused.');
  const { day, admin } = await openDayAsAdmin(input);
  const answeredIds = await changeDay(
    day,
    async (before, transaction, stored) => {
      const change = buildExcuse(before, admin, reason, serverTimestamp());
      if (isLastStep(before, change)) return { result: [] };
      expectDayAsShown(before, input);
      const answer = { admin, response: reason, status: 'resolved' } as const;
      return { change, result: await answerInThread(transaction, day, stored, answer) };
    },
    input.shown,
  );
  auditFollowUp(day, admin, {
    actionType: 'staff_attendance_excused',
    actionLabel: 'Attendance marked excused',
    route: STAFF_ROUTES.workspace,
    summary: `${day.staffName ?? 'Staff'} was marked excused for ${day.dayKey}.`,
  });
  await markThreadNoticesRead(answeredIds);
  return readDayAgain(day.id);
}

/** Returns the day. As long as an explanation is stored it can be decided on again. */
export async function resolveStaffAttendanceExplanation(
  input: AdminFollowUpInput & { resolution: AttendanceResolution; note?: OptionalText },
): Promise<AttendanceRecord> {
  const { day, admin } = await openDayAsAdmin(input);
  const { resolution } = input;
  if (!Object.hasOwn(RESOLUTIONS, resolution)) throw new Error('Choose a valid attendance resolution.');
  const note = textOrNull(input.note);
  const { label, threadStatus: status } = RESOLUTIONS[resolution];
  const response =
    note ?? `Your attendance explanation for ${day.dayKey} was accepted and the issue was excused.`;
  const answeredIds = await changeDay(
    day,
    async (before, transaction, stored) => {
      if (!before.staffExplanation)
        throw new Error('A staff explanation is required before using this action.');
      if (!note && resolution !== 'accepted_excused')
        throw new Error('Add a note before sending this decision.');
      const change = buildDecision(before, admin, { resolution, note }, serverTimestamp());
      if (isLastStep(before, change)) return { result: [] };
      expectDayAsShown(before, input);
      const ids = await answerInThread(transaction, day, stored, { admin, response, status });
      if (ids.length === 0) {
        writeStaffNotice(transaction, {
          staffId: day.staffId,
          actionType: 'staff_attendance_resolution',
          title: label,
          message: response,
          route: STAFF_ROUTES.reminders,
          attendanceId: day.id,
        });
      }
      return { change: linkChange(change, { relatedMessageId: ids[0] }), result: ids };
    },
    input.shown,
  );
  auditFollowUp(day, admin, {
    actionType: `staff_attendance_${resolution}`,
    actionLabel: label,
    route: STAFF_ROUTES.workspace,
    summary: `${label} for ${day.staffName ?? 'staff'}.`,
  });
  await markThreadNoticesRead(answeredIds);
  return readDayAgain(day.id);
}

/** Whether the last step was this very decision, in the same words: then it is a second press after a lost answer. */
function isLastStep(stored: AttendanceRecord, { entry, fields = {} }: DayChange): boolean {
  const last = stored.followUpHistory.at(-1);
  // A clock-in withdraws an excuse without leaving an entry.
  const stands = stored.excused || !('excused' in fields);
  return stands && last?.type === entry.type && last.actorId === entry.actorId && last.note === entry.note;
}
