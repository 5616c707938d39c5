import type { AttendanceDayDetail } from '@/screens/admin/staff/attendance/attendanceTable';
import {
  FOLLOW_UP_ACTIONS,
  type AttendanceFollowUpAction,
} from '@/screens/admin/staff/follow-ups/followUpActions';
import type { AttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import { getLatestAttendanceFollowUp } from '@/services/staff/followUps/followUpHistory';
import type { ButtonKind } from '@/ui/Button';
import type { AdminTone } from '@/ui/theme/tones';

interface FollowUpButton {
  action: AttendanceFollowUpAction | 'open_thread';
  label: string;
  /** "secondary" when absent. */
  kind?: ButtonKind;
}

export interface FollowUpOffer {
  pill?: { label: string; tone: AdminTone };
  buttons: FollowUpButton[];
}

/** What can be done about a day, by how its follow-up stands. */
export function getFollowUpOffer({ record, status, followUpStatus }: AttendanceDayDetail): FollowUpOffer {
  const thread: FollowUpButton[] = getLinkedAttendanceThreadId(record)
    ? [{ action: 'open_thread', label: 'Open Thread' }]
    : [];
  const excuse = status.isExcused ? [] : [offer('mark_excused')];
  switch (followUpStatus) {
    case 'explanation_requested':
      return {
        pill: { label: 'Waiting for Staff Reply', tone: 'brand' },
        buttons: [offer('send_reminder'), ...thread, ...excuse],
      };
    case 'explanation_submitted':
      return {
        pill: { label: 'Reply Received', tone: 'brand' },
        buttons: [
          offer('accept_excused', 'primary'),
          offer('request_more_details'),
          offer('reject_follow_up', 'caution'),
          ...thread,
        ],
      };
    case 'resolved':
      return {
        pill: { label: 'Resolved', tone: 'success' },
        buttons: [...thread, { action: 'request_explanation', label: 'Start New Follow-Up' }],
      };
    case 'rejected':
      return {
        pill: { label: 'More Details Requested', tone: 'warning' },
        buttons: [...thread, offer('send_reminder')],
      };
    default:
      return status.code === 'present_completed'
        ? {
            pill: { label: 'No follow-up needed', tone: 'success' },
            buttons: [offer('create_staff_message')],
          }
        : { buttons: [...excuse, offer('request_explanation'), offer('create_staff_message', 'primary')] };
  }
}

export function getLinkedAttendanceThreadId(record: AttendanceRecord | null): string {
  return (
    getLatestAttendanceFollowUp(record, ({ relatedMessageId }) => relatedMessageId !== null)
      ?.relatedMessageId ?? ''
  );
}

function offer(action: AttendanceFollowUpAction, kind?: ButtonKind): FollowUpButton {
  return { action, label: FOLLOW_UP_ACTIONS[action].title, kind };
}
