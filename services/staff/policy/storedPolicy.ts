import { serverTimestamp } from 'firebase/firestore';
import {
  getDefaultAttendancePolicy,
  normalizeAttendancePolicy,
  type AttendancePolicy,
  type PolicyLike,
} from '@/services/staff/policy/attendancePolicy';
import { REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { readRecord } from '@/session/reads';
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

/**
 * Stores the given parts of the policy, and of its office, and returns all of it. What isn't given stays as it is stored
 * now. Null takes the office away.
 */
export function saveAttendancePolicy(change: { policy: PolicyLike; updatedBy?: OptionalText }) {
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
    const stamps = { updatedAt: serverTimestamp(), updatedBy: textOrNull(change.updatedBy) };
    transaction.set(record, { ...policy, ...stamps }, { merge: true });
    return { result: policy, mark: REPEATABLE };
  });
}
