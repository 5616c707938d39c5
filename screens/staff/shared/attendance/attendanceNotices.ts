import type { Row } from '@/records/storedRecords';
import { normalizeText, normalizeWord } from '@/values/text';

/**
 * Whether a notice is about the staff member's attendance. What it does decides: an activity can be called "Attendance at
 * the hearing". Only notices that don't say what they do are judged by their words.
 */
export function isAttendanceNotice(notice: Row<'staff_notifications'>): boolean {
  const action = normalizeWord(notice.actionType);
  if (action) return action.startsWith('staff_attendance') || normalizeText(notice.attendanceId) !== '';
  const words = [notice.title, notice.message].map(normalizeWord).join(' ');
  return /attendance|clock[- ]out|explanation/.test(words);
}
