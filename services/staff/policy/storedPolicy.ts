import { serverTimestamp } from 'firebase/firestore';
import {
  getDefaultAttendancePolicy,
  normalizeAttendancePolicy,
  type AttendancePolicy,
  type PolicyLike,
} from '@/services/staff/policy/attendancePolicy';
import { recordAt } from '@/session/places';
import { readRecord } from '@/session/reads';
import { commitWrites } from '@/session/writes';
import { textOrNull, type OptionalText } from '@/values/text';

const ATTENDANCE_POLICY_DOC_ID = 'attendance_policy';
const ATTENDANCE_POLICY_DOC_PATH = `app_settings/${ATTENDANCE_POLICY_DOC_ID}`;

/** The default policy, with the built-in office, until one has been saved. */
export async function getAttendancePolicy(): Promise<AttendancePolicy> {
  const stored = await readRecord(ATTENDANCE_POLICY_DOC_PATH);
  return stored ? normalizeAttendancePolicy(stored) : getDefaultAttendancePolicy();
}

export async function saveAttendancePolicy(change: { policy: PolicyLike; updatedBy?: OptionalText }) {
  const fields = {
    ...normalizeAttendancePolicy(change.policy),
    updatedAt: serverTimestamp(),
    updatedBy: textOrNull(change.updatedBy),
  };
  await commitWrites((batch) => batch.set(recordAt(ATTENDANCE_POLICY_DOC_PATH), fields, { merge: true }));
}
