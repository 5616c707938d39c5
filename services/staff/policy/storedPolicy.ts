import { serverTimestamp } from 'firebase/firestore';
import {
  formatAttendancePolicySummary,
  getDefaultAttendancePolicy,
  normalizeAttendancePolicy,
  type AttendancePolicy,
  type PolicyLike,
} from '@/services/staff/policy/attendancePolicy';
import { EntryChangedError } from '@/session/errors';
import { REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { readRecord } from '@/session/reads';
import { stripUndefined } from '@/session/stripUndefined';
import { changeRecords } from '@/session/writes';
import { isSame } from '@/values/isSame';
import { readFields } from '@/values/recordShape';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

const ATTENDANCE_POLICY_DOC_ID = 'attendance_policy';
const ATTENDANCE_POLICY_DOC_PATH = `app_settings/${ATTENDANCE_POLICY_DOC_ID}`;

/** The default policy, with the built-in office, until one has been saved. */
export async function getAttendancePolicy(): Promise<AttendancePolicy> {
  const stored = await readRecord(ATTENDANCE_POLICY_DOC_PATH);
  return stored ? normalizeAttendancePolicy(stored) : getDefaultAttendancePolicy();
}

/** What an error calls the entries. */
const ENTRY_NAMES: Record<string, string> = {
  expectedStartTime: 'The expected start time',
  expectedEndTime: 'The expected closing time',
  clockInGraceMinutes: 'The clock-in grace period',
  clockOutGraceMinutes: 'The missing clock-out grace period',
  earlyClockOutGraceMinutes: 'The early clock-out grace period',
  reminderLeadMinutes: 'The reminder before closing',
  workdays: 'The list of workdays',
  label: 'The office name',
  latitude: "The office's latitude",
  longitude: "The office's longitude",
  radiusMeters: 'The allowed radius',
};

/**
 * Stores the given parts of the policy, and of its office, and returns all of it. What isn't given stays as it is stored
 * now. Null takes the office away.
 */
export function saveAttendancePolicy(change: {
  policy: PolicyLike;
  /** As the page has it: what a colleague has changed since to something else isn't replaced unasked. */
  shown?: AttendancePolicy;
  updatedBy?: OptionalText;
}) {
  const { officeLocation, ...given } = stripUndefined(readFields(change.policy));
  return changeRecords(async (transaction) => {
    const record = recordAt(ATTENDANCE_POLICY_DOC_PATH);
    const stored = (await transaction.get(record)).data();
    const before = stored ? normalizeAttendancePolicy(stored) : getDefaultAttendancePolicy();
    const office = officeLocation && { ...before.officeLocation, ...readFields(officeLocation) };
    const policy = normalizeAttendancePolicy({
      ...before,
      ...given,
      officeLocation: officeLocation === undefined ? before.officeLocation : office,
    });
    if (office && !policy.officeLocation)
      throw new Error('The office has no position any more. Enter its latitude and longitude.');
    // His own earlier save may have been stored unheard.
    const isOthers = before.updatedBy !== textOrNull(change.updatedBy);
    if (change.shown && isOthers) checkEntries(change.policy, policy, change.shown, before);
    const stamps = { updatedAt: serverTimestamp(), updatedBy: textOrNull(change.updatedBy) };
    transaction.set(record, { ...policy, ...stamps }, { merge: true });
    return { result: policy, mark: REPEATABLE };
  });
}

function checkEntries(given: PolicyLike, ...[wanted, shown, stored]: AttendancePolicy[]) {
  const [entered, mine, before, now] = [stripUndefined(given), wanted, shown, stored].map(listEntries);
  const name = Object.keys(ENTRY_NAMES).find(
    (entry) =>
      entry in entered! && !isSame(now![entry], before![entry]) && !isSame(now![entry], mine![entry]),
  );
  if (!name) return;
  const { workdaysLabel } = formatAttendancePolicySummary(stored);
  const text = name === 'workdays' ? workdaysLabel : normalizeText(now![name]);
  throw new EntryChangedError(ENTRY_NAMES[name]!, text);
}

/** Those of the office beside the others. */
function listEntries(policy: PolicyLike): Record<string, unknown> {
  const { officeLocation, ...entries } = readFields(policy);
  return { ...entries, ...readFields(officeLocation) };
}
