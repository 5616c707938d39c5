import type { StaffThreadEntry } from '@/services/staff/threads/threadEntries';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';

// How an entry changes a stored copy. `time` is the server's time, or a moment of the demo data.

/** A new copy that opens with this entry. Each of its three callers adds the fields of its own kind. */
export function buildNewCopy(
  thread: { staffId: string; staffName: string | null; subject: string },
  opening: StaffThreadEntry,
  time: unknown,
) {
  return {
    staffId: thread.staffId,
    staffName: thread.staffName,
    subject: thread.subject,
    message: opening.message,
    status: opening.status,
    priority: 'normal',
    correctionRelated: false,
    overdueRelated: false,
    readByAdmin: false,
    ...(opening.actorRole === 'admin' && { ...stampAdmin(opening, time), adminResponse: opening.message }),
    responseHistory: [opening],
    createdAt: time,
    updatedAt: time,
  };
}

/** The history is written whole, so that the opening message of an older copy becomes its first entry. */
export function buildStaffReply(copy: StaffMessage, reply: StaffThreadEntry, time: unknown) {
  return { status: 'awaiting_admin', responseHistory: [...copy.responseHistory, reply], updatedAt: time };
}

export function buildAdminAction(copy: StaffMessage, action: StaffThreadEntry, time: unknown) {
  return {
    status: action.status,
    ...stampAdmin(action, time),
    adminResponse: action.entryType === 'response' ? action.message : copy.adminResponse,
    responseHistory: [...copy.responseHistory, action],
    updatedAt: time,
  };
}

export function stampAdmin({ actorId, actorName }: StaffThreadEntry, time: unknown) {
  return {
    readByAdmin: true,
    openedAt: time,
    openedByUid: actorId,
    respondedAt: time,
    respondedByUid: actorId,
    respondedByName: actorName,
  };
}
