import { serverTimestamp } from 'firebase/firestore';
import { readDayAgain } from '@/services/staff/attendance/attendanceReads';
import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import {
  buildDecision,
  buildExcuse,
  linkChange,
  RESOLUTIONS,
  type Actor,
  type AttendanceResolution,
} from '@/services/staff/followUps/followUpChanges';
import {
  auditFollowUp,
  changeDay,
  findLinkedCopyIds,
  openDayAsAdmin,
  type AdminFollowUpInput,
} from '@/services/staff/followUps/followUpSteps';
import { STAFF_ROUTES } from '@/services/staff/staffRoutes';
import { updateStaffMessageAdminAction } from '@/services/staff/threads/adminActions';
import type { StaffThreadStatus } from '@/services/staff/threads/threadStatus';
import { createStaffNotice } from '@/services/work/notices/noticeInbox';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

// An administrator decides on a day. The decision stands also when the staff member can't be told and the call fails.

/** Answers the day. The staff member hears of it only where the day has a thread. */
export async function markStaffAttendanceExcused(
  input: AdminFollowUpInput & { reason: string },
): Promise<AttendanceRecord> {
  const reason = normalizeText(input.reason);
  if (!reason) throw new Error('Add a reason before marking this day as excused.');
  const { day, admin } = await openDayAsAdmin(input);
  const copyIds = await changeDay(day, async (stored) => ({
    change: buildExcuse(stored, admin, reason, serverTimestamp()),
    result: await findLinkedCopyIds(day, stored),
  }));
  if (copyIds.length > 0) await answerInThread(copyIds, admin, reason, 'resolved');
  auditFollowUp(day, admin, {
    actionType: 'staff_attendance_excused',
    actionLabel: 'Attendance marked excused',
    route: STAFF_ROUTES.workspace,
    summary: `${day.staffName ?? 'Staff'} was marked excused for ${day.dayKey}.`,
  });
  return readDayAgain(day.id);
}

/** Answers the day. As long as an explanation is stored it can be decided on again. */
export async function resolveStaffAttendanceExplanation(
  input: AdminFollowUpInput & { resolution: AttendanceResolution; note?: OptionalText },
): Promise<AttendanceRecord> {
  const { day, admin } = await openDayAsAdmin(input);
  const { resolution } = input;
  if (!Object.hasOwn(RESOLUTIONS, resolution)) throw new Error('Choose a valid attendance resolution.');
  const note = textOrNull(input.note);
  const copyIds = await changeDay(day, async (stored) => {
    if (!stored.staffExplanation)
      throw new Error('A staff explanation is required before using this action.');
    if (!note && resolution !== 'accepted_excused')
      throw new Error('Add a note before sending this decision.');
    const ids = await findLinkedCopyIds(day, stored);
    const change = buildDecision(stored, admin, { resolution, note }, serverTimestamp());
    return { change: linkChange(change, { relatedMessageId: ids[0] }), result: ids };
  });

  const { label, threadStatus } = RESOLUTIONS[resolution];
  const message =
    note ?? `Your attendance explanation for ${day.dayKey} was accepted and the issue was excused.`;
  if (copyIds.length > 0) {
    await answerInThread(copyIds, admin, message, threadStatus);
  } else {
    await createStaffNotice({
      staffId: day.staffId,
      actionType: 'staff_attendance_resolution',
      title: label,
      message,
      route: STAFF_ROUTES.reminders,
      attendanceId: day.id,
    });
  }
  auditFollowUp(day, admin, {
    actionType: `staff_attendance_${resolution}`,
    actionLabel: label,
    route: STAFF_ROUTES.workspace,
    summary: `${label} for ${day.staffName ?? 'staff'}.`,
  });
  return readDayAgain(day.id);
}

function answerInThread(relatedIds: string[], admin: Actor, response: string, status: StaffThreadStatus) {
  const { actorId: adminUid, actorName: adminName } = admin;
  return updateStaffMessageAdminAction({
    messageId: relatedIds[0],
    relatedIds,
    adminUid,
    adminName,
    response,
    status,
  });
}
