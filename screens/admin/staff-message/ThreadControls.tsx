import { useSecureAction } from '@/screens/admin/shared/actions/useSecureAction';
import type { ThreadAttendance } from '@/screens/admin/staff-message/threadData';
import type { ThreadActions } from '@/screens/admin/staff-message/useThreadActions';
import { hasUnresolvedAttendanceFollowUp } from '@/services/staff/followUps/followUpStatus';
import type { StaffMessage } from '@/services/staff/threads/threadRecord';
import { isThreadClosed } from '@/services/staff/threads/threadStatus';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';

export interface ThreadControlsProps {
  thread: StaffMessage;
  /** The attendance day that the thread is about. Null for other threads. */
  attendance: ThreadAttendance | null;
  actions: ThreadActions;
}

export function ThreadControls({
  thread,
  attendance,
  actions: { setStatus, running, busy },
}: ThreadControlsProps) {
  const secure = useSecureAction();
  const isClosed = isThreadClosed(thread);
  // Hides the "Resolve" button until the attendance issue has been decided. The decision itself resolves the thread.
  const awaitsDecision = hasUnresolvedAttendanceFollowUp(attendance?.record);

  function askToArchive() {
    secure.ask({
      title: 'Archive thread',
      message:
        'Archiving this thread prevents staff from sending further replies. Enter your admin password to confirm.',
      confirmLabel: 'Archive Thread',
      destructive: true,
      onConfirm: () => setStatus('archived'),
    });
  }

  return (
    <AdminSectionCard
      title={awaitsDecision ? 'Thread Controls' : 'Thread Status'}
      subtitle={
        awaitsDecision
          ? 'Attendance decisions above keep the issue and thread aligned. Archive this thread only when you want to fully lock the conversation.'
          : undefined
      }
    >
      <ButtonRow>
        {isClosed && (
          <Button
            small
            kind="secondary"
            icon="rotate-ccw"
            label="Reopen"
            disabled={busy}
            running={running === 'open'}
            onPress={() => void setStatus('open')}
          />
        )}
        {!isClosed && !awaitsDecision && (
          <Button
            small
            icon="check"
            label="Resolve"
            disabled={busy}
            running={running === 'resolved'}
            onPress={() => void setStatus('resolved')}
          />
        )}
        {thread.status !== 'archived' && (
          <Button small kind="secondary" icon="lock" label="Archive" disabled={busy} onPress={askToArchive} />
        )}
      </ButtonRow>
      {secure.dialog}
    </AdminSectionCard>
  );
}
