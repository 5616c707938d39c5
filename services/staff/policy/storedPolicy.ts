import { serverTimestamp } from 'firebase/firestore';
import {
  formatAttendancePolicySummary,
  getDefaultAttendancePolicy,
  normalizeAttendancePolicy,
  type AttendancePolicy,
  type PolicyLike,
} from '@/services/staff/policy/attendancePolicy';
import { REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { readRecord } from '@/session/reads';
import { guardEntries } from '@/session/sharedEntries';
import { stripUndefined } from '@/session/stripUndefined';
import { changeRecords } from '@/session/writes';
import { readFields } from '@/values/recordShape';
import { textOrNull, type OptionalText } from '@/values/text';

const ATTENDANCE_POLICY_DOC_ID = 'attendance_policy';
const ATTENDANCE_POLICY_DOC_PATH = `app_settings/${ATTENDANCE_POLICY_DOC_ID}`;

/** The default policy, with the built-in office, until one has been saved. */
export async function getAttendancePolicy(): Promise<AttendancePolicy> {
  const stored = await readRecord(ATTENDANCE_POLICY_DOC_PATH);
  return stored ? normalizeAttendancePolicy(stored) : getDefaultAttendancePolicy();
}

const sharedEntries = guardEntries<Record<string, unknown>>({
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
});

/**
 * Stores the given parts of the policy, and of its office, and returns all of it. What isn't given stays as it is stored
 * now. Null takes the office away.
 */
export async function saveAttendancePolicy(change: {
  policy: PolicyLike;
  /** As the page has it: what a colleague has changed since to something else isn't replaced unasked. */
  shown: AttendancePolicy;
  updatedBy?: OptionalText;
}) {
  const { officeLocation, ...given } = stripUndefined(readFields(change.policy));
  const saved = await changeRecords(async (transaction) => {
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
    const entered = { ...given, ...readFields(officeLocation) };
    const changed = Object.entries(listEntries(policy)).filter(([name]) => name in entered);
    sharedEntries.check(ATTENDANCE_POLICY_DOC_ID, {
      changed: Object.fromEntries(changed),
      shown: listEntries(change.shown),
      stored: listEntries(before),
    });
    const stamps = { updatedAt: serverTimestamp(), updatedBy: textOrNull(change.updatedBy) };
    transaction.set(record, { ...policy, ...stamps }, { merge: true });
    return { result: policy, mark: REPEATABLE };
  });
  sharedEntries.noteStored(ATTENDANCE_POLICY_DOC_ID);
  return saved;
}

/** Every entry by its name: those of the office beside the others, and the workdays as people read them. */
function listEntries(policy: AttendancePolicy): Record<string, unknown> {
  const { workdaysLabel: workdays } = formatAttendancePolicySummary(policy);
  return { ...policy, ...policy.officeLocation, workdays };
}
