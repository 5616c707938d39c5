import { serverTimestamp } from 'firebase/firestore';
import { readDayAgain } from '@/services/staff/attendance/attendanceReads';
import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import { normalizeAttendanceIssueTags } from '@/services/staff/attendance/issueTags';
import { buildExplanation, linkChange, type Actor } from '@/services/staff/followUps/followUpChanges';
import {
  awaitsStaffExplanation,
  getAttendanceFollowUpStatus,
} from '@/services/staff/followUps/followUpStatus';
import {
  auditFollowUp,
  changeDay,
  findLinkedCopyIds,
  identifyDay,
  type FollowUpInput,
} from '@/services/staff/followUps/followUpSteps';
import { STAFF_ROUTES } from '@/services/staff/staffRoutes';
import {
  addStaffReplyToThread,
  ThreadClosedError,
  type StaffReply,
} from '@/services/staff/threads/staffReplies';
import { createAdminNotice } from '@/services/work/notices/createNotice';
import { isSame } from '@/values/isSame';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

export interface StaffExplanation extends FollowUpInput {
  explanation: string;
  note?: OptionalText;
  issueTags?: readonly string[];
  /**
   * Drawn for these words: unchanged ones that are sent again are only told again, if that had failed. Changed ones replace
   * the earlier explanation, as long as nobody has decided on it.
   */
  entryId?: string;
}

const SETTLED = 'Tavrel has settled this day meanwhile, so it needs no explanation any more.';

/**
 * A staff member explains a day, in the day's thread where that takes replies. Returns the day. Also fails when the
 * administrators can't be told, although the explanation is stored then.
 */
export async function submitStaffAttendanceExplanation(input: StaffExplanation): Promise<AttendanceRecord> {
  const day = identifyDay(input);
  const { staffId } = day;
  const { entryId } = input;
  const explanation = normalizeText(input.explanation);
  if (!explanation) throw new Error('Add an explanation before submitting.');
  const note = textOrNull(input.note);
  const said = { explanation, note, issueTags: normalizeAttendanceIssueTags(input.issueTags) };

  const { staff, messageId } = await changeDay(day, async (stored) => {
    if (stored.staffId !== staffId) throw new Error('You can only explain your own attendance record.');
    const isAnotherTry =
      entryId !== undefined && getAttendanceFollowUpStatus(stored) === 'explanation_submitted';
    if (!isAnotherTry && !awaitsStaffExplanation(stored)) {
      const isSettled = getAttendanceFollowUpStatus(stored) === 'resolved';
      throw new Error(
        isSettled ? SETTLED : 'There is no pending explanation request for this attendance day.',
      );
    }
    const actor: Actor = {
      actorId: staffId,
      actorName: day.staffName ?? stored.staffName,
      actorRole: 'staff',
    };
    const [relatedMessageId] = await findLinkedCopyIds(day, stored);
    return {
      change:
        isAnotherTry && isStored(stored, said)
          ? undefined
          : linkChange(buildExplanation(actor, said, serverTimestamp()), { relatedMessageId }),
      result: { staff: actor, messageId: relatedMessageId },
    };
  });

  const reply = note ? `${explanation}\n\nAdditional note: ${note}` : explanation;
  if (
    !messageId ||
    !(await replyIfOpen({ messageId, entryId, staffId, staffName: staff.actorName, reply }))
  ) {
    await createAdminNotice(
      {
        type: 'staff_attendance',
        actionType: 'staff_attendance_explanation_submitted',
        title: 'Attendance explanation submitted',
        message: `${staff.actorName ?? 'Staff'} submitted an explanation for ${day.dayKey}.`,
        staffId,
        attendanceId: day.id,
        route: STAFF_ROUTES.workspace,
      },
      entryId,
    );
  }
  auditFollowUp(day, staff, {
    actionType: 'staff_attendance_explanation_submitted',
    actionLabel: 'Attendance explanation submitted',
    route: STAFF_ROUTES.dashboard,
    summary: `${day.staffName ?? 'Staff'} submitted an attendance explanation.`,
  });
  return readDayAgain(day.id);
}

function isStored(day: AttendanceRecord, said: Parameters<typeof buildExplanation>[1]): boolean {
  const stored = { explanation: day.staffExplanation, note: day.staffExplanationNote };
  return isSame({ ...stored, issueTags: day.staffExplanationTags }, said);
}

async function replyIfOpen(reply: StaffReply): Promise<boolean> {
  try {
    await addStaffReplyToThread(reply);
    return true;
  } catch (error) {
    if (error instanceof ThreadClosedError) return false;
    throw error;
  }
}
