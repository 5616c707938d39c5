import { arrayUnion, serverTimestamp, type Transaction } from 'firebase/firestore';
import { readDayToChange } from '@/services/staff/attendance/attendanceReads';
import {
  ATTENDANCE_COLLECTION,
  buildAttendanceRecordId,
  buildEmptyDay,
  type AttendanceRecord,
} from '@/services/staff/attendance/attendanceRecord';
import type { Actor, DayChange } from '@/services/staff/followUps/followUpChanges';
import {
  type AttendanceFollowUpEntry,
  createAttendanceHistoryEntry,
  getLatestAttendanceFollowUp,
  readFollowUpHistory,
} from '@/services/staff/followUps/followUpHistory';
import { nameDay } from '@/services/staff/followUps/followUpMessages';
import { getAttendanceFollowUpSubject } from '@/services/staff/followUps/followUpSubject';
import { createActionEntry, writeAdminAction } from '@/services/staff/threads/adminActions';
import { tellStaffOfAction } from '@/services/staff/threads/threadNotices';
import { readCopiesOfStaff } from '@/services/staff/threads/threadReads';
import type { StaffThreadStatus } from '@/services/staff/threads/threadStatus';
import { sortByTouchTime } from '@/services/staff/touchTimes';
import { writeStaffNotice } from '@/services/work/notices/createNotice';
import { queueAppAuditEvent, type AuditEventInput } from '@/session/auditEvents';
import { markIn, REPEATABLE, STORED_ALREADY } from '@/session/marks';
import { getFieldsBefore, rememberUnheard } from '@/session/unheardSteps';
import { changeRecords, createRecord } from '@/session/writes';
import { isSame } from '@/values/isSame';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

// What all follow-ups have in common.

export interface FollowUpInput {
  staffId: string;
  staffName?: OptionalText;
  dayKey: string;
}

export interface AdminFollowUpInput extends FollowUpInput {
  adminUid?: OptionalText;
  adminName?: OptionalText;
  /** The day as the page shows it, null when it has no record: an older page decides nothing. */
  shown?: AttendanceRecord | null;
}

export type FollowedDay = ReturnType<typeof identifyDay>;

export function identifyDay(input: FollowUpInput) {
  const staffId = normalizeText(input.staffId);
  const dayKey = normalizeText(input.dayKey);
  if (!staffId || !dayKey) throw new Error('Attendance identity is required.');
  return {
    id: buildAttendanceRecordId(staffId, dayKey),
    staffId,
    staffName: textOrNull(input.staffName),
    dayKey,
  };
}

/**
 * An administrator can also follow up a day on which nobody clocked in. Such a day gets an empty record, unless it has
 * one by now.
 */
export async function openDayAsAdmin(input: AdminFollowUpInput): Promise<{ day: FollowedDay; admin: Actor }> {
  const day = identifyDay(input);
  const times = { createdAt: serverTimestamp(), updatedAt: serverTimestamp() };
  await createRecord(`${ATTENDANCE_COLLECTION}/${day.id}`, { ...buildEmptyDay(day), ...times });
  return {
    day,
    admin: {
      actorId: textOrNull(input.adminUid),
      actorName: textOrNull(input.adminName),
      actorRole: 'admin',
    },
  };
}

export class DayChangedError extends Error {}

/** Throws when something has happened on a day that the page of an administrator doesn't show yet. */
export function expectDayAsShown(stored: AttendanceRecord, { shown }: AdminFollowUpInput) {
  const summarize = (day: AttendanceRecord | null) => [
    day?.followUpHistory.length ?? 0,
    day?.clockInAt ?? null,
    day?.clockOutAt ?? null,
  ];
  if (shown !== undefined && !isSame(summarize(stored), summarize(shown)))
    throw new DayChangedError('This day has changed meanwhile. Please look at it again.');
}

/** A step, and the day as it was before. */
interface TakenStep {
  before: AttendanceRecord;
  entry: AttendanceFollowUpEntry;
  fields: object;
  result: unknown;
}

const unheard = rememberUnheard<TakenStep>();

/**
 * Changes a day depending on what is stored, and appends the entry to its history, together with whatever else the step
 * writes. The step throws to refuse, and returns no change when there is nothing left to do.
 *
 * When an administrator's last step was stored unheard, he decides on the day as it was `before` that one, which his page
 * still shows. If he says the same, nothing more is stored; another decision takes its place.
 */
export async function changeDay<Result>(
  { id }: FollowedDay,
  step: (
    before: AttendanceRecord,
    transaction: Transaction,
    stored: AttendanceRecord,
  ) => Promise<{ change?: DayChange; result: Result }>,
  /** What his page shows. */
  shown?: AttendanceRecord | null,
): Promise<Result> {
  const outcome = await changeRecords(async (transaction) => {
    const { record, day } = await readDayToChange(transaction, id);
    if (!day) throw new Error('Attendance record not found.');
    const own = shown === undefined ? null : findOwnStep(day, shown);
    const fieldsBefore = own && getFieldsBefore(own);
    const before = { ...day, ...fieldsBefore, ...(own && { followUpHistory: own.before.followUpHistory }) };
    const { change, result } = await step(before, transaction, day);
    if (!change) return { result, mark: REPEATABLE };
    const entry = createAttendanceHistoryEntry(change.entry);
    if (own && saysTheSame(own.entry, entry)) return { result: own.result as Result, mark: STORED_ALREADY };
    // A reminder leaves a decision alone.
    const fields = change.fields && { ...fieldsBefore, ...change.fields };
    transaction.update(record, {
      ...fields,
      followUpHistory: arrayUnion(entry),
      updatedAt: serverTimestamp(),
    });
    if (entry.actorRole === 'admin') unheard.add(id, { before, entry, fields: fields ?? {}, result });
    // Compares the whole entry: its id is made of its type and time, which somebody else's entry can share.
    const isOwn = (other: object) => isSame(other, entry);
    return {
      result,
      mark: markIn(record, (stored) => readFollowUpHistory(stored.followUpHistory).some(isOwn)),
    };
  });
  unheard.forget(id);
  return outcome;
}

/** The day's last step, if it was taken on this device and the page doesn't show it yet. */
function findOwnStep(stored: AttendanceRecord, shown: AttendanceRecord | null): TakenStep | null {
  const last = stored.followUpHistory.at(-1);
  const isShown = shown?.followUpHistory.some((entry) => isSame(entry, last));
  return isShown ? null : unheard.find(stored.id, ({ entry }) => isSame(entry, last));
}

function saysTheSame(one: AttendanceFollowUpEntry, other: AttendanceFollowUpEntry): boolean {
  return one.type === other.type && one.note === other.note;
}

/**
 * The ids of all copies of the thread that a day's history names last, that one first. When it has been deleted,
 * another copy with the day's subject takes its place; without any the day has no thread.
 */
export async function findLinkedCopyIds(
  { staffId, dayKey }: FollowedDay,
  stored: AttendanceRecord,
): Promise<string[]> {
  const linkedId = getLatestAttendanceFollowUp(
    stored,
    (entry) => entry.relatedMessageId !== null,
  )?.relatedMessageId;
  if (!linkedId) return [];
  const copies = sortByTouchTime(await readCopiesOfStaff(staffId));
  const subject = getAttendanceFollowUpSubject(dayKey);
  const linked = copies.filter(({ id }) => id === linkedId);
  const siblings = copies.filter((copy) => copy.id !== linkedId && copy.subject === subject);
  return [...linked, ...siblings].map(({ id }) => id);
}

/**
 * Replies in every copy of the day's thread and writes the staff member's notices. Returns the ids of the copies. It
 * reads first, so call it before any write.
 */
export async function answerInThread(
  transaction: Transaction,
  day: FollowedDay,
  stored: AttendanceRecord,
  { admin, ...answer }: { admin: Actor; response: string; status: StaffThreadStatus },
): Promise<string[]> {
  const action = createActionEntry({
    ...answer,
    response: nameDay(answer.response, day.dayKey),
    adminUid: admin.actorId,
    adminName: admin.actorName,
  });
  const copies = await writeAdminAction(transaction, await findLinkedCopyIds(day, stored), action);
  for (const notice of tellStaffOfAction(copies, action))
    writeStaffNotice(transaction, { ...notice, attendanceId: day.id });
  return copies.map(({ id }) => id);
}

export function auditFollowUp(
  day: FollowedDay,
  { actorId, actorName, actorRole }: Actor,
  event: Pick<AuditEventInput, 'actionType' | 'actionLabel' | 'route' | 'summary'>,
) {
  const entity = { entityType: 'staff_attendance', entityId: day.id, entityLabel: day.dayKey };
  queueAppAuditEvent({ actorUid: actorId, actorName, actorRole, ...entity, ...event });
}
