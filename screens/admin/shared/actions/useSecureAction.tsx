import { useRef, useState, type ReactNode } from 'react';
import { AdminSecureActionModal } from '@/screens/admin/shared/actions/AdminSecureActionModal';
import { getReauthErrorMessage } from '@/session/reauthenticate';
import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { useAction } from '@/ui/useAction';

/** An action that waits for the administrator's password. */
export interface PendingSecureAction {
  title: string;
  /** What it will do. */
  message: string;
  /** "Confirm" when absent. */
  confirmLabel?: string;
  destructive?: boolean;
  /** The dialog may be closed while the action runs on behind it. */
  closableWhileRunning?: boolean;
  /** Runs once the password is proved. It sees the screen as it was when the password was asked for. */
  onConfirm: () => unknown;
  /** The alert after it. An action whose words depend on its outcome shows them itself. */
  done?: AlertText;
  /** The alert when it throws, which closes the dialog. Without one the dialog stays and shows the error's sentence. */
  failed?: AlertText | ((error: unknown) => AlertText);
  /** Without such an alert: the title under which the error's sentence is told when the dialog is closed by then. */
  failedTitle?: string;
  /** The dialog stays behind that alert, for another try. */
  staysOnFailure?: boolean;
  /** Once that alert has been read. A form that came back any sooner would cover it. */
  afterFailure?: () => void;
}

export interface SecureAction {
  ask: (action: PendingSecureAction) => void;
  /** The password was right and the action runs. */
  processing: boolean;
  /** To be rendered once. To stand above an open `Sheet` on every platform, it goes among that sheet's children. */
  dialog: ReactNode;
}

/** Asks for the administrator's password, runs the action and reports what came of it. One at a time. */
export function useSecureAction(): SecureAction {
  // The action outlives its dialog, which keeps its words while it fades.
  const [action, setAction] = useState<PendingSecureAction | null>(null);
  const [isAsking, setAsking] = useState(false);
  /** The action whose dialog is open now. One that was closed may still run, and must leave a later dialog alone. */
  const inFront = useRef<PendingSecureAction | null>(null);

  function close(own: PendingSecureAction) {
    if (inFront.current !== own) return;
    inFront.current = null;
    setAsking(false);
  }

  const confirmed = useAction(
    async (own: PendingSecureAction) => {
      await own.onConfirm();
      close(own);
      if (own.done) notifyAlert(...own.done);
    },
    (error, own) => {
      const { failed, failedTitle = 'Action failed' } = own;
      if (!failed && inFront.current === own) throw error;
      if (!own.staysOnFailure) close(own);
      const given = typeof failed === 'function' ? failed(error) : failed;
      const [title, text] = given ?? [failedTitle, getReauthErrorMessage(error)];
      notifyFailure(error, title, text, `${title}:`, own.afterFailure);
    },
  );

  function ask(next: PendingSecureAction) {
    if (confirmed.running && inFront.current) return;
    inFront.current = next;
    setAction(next);
    setAsking(true);
  }

  const dialog = action && (
    <AdminSecureActionModal
      visible={isAsking}
      title={action.title}
      message={action.message}
      confirmLabel={action.confirmLabel || 'Confirm'}
      destructive={action.destructive}
      processing={confirmed.running}
      onCancel={() => {
        if (!confirmed.running || action.closableWhileRunning) close(action);
      }}
      onConfirm={() => confirmed.run(action)}
    />
  );
  return { ask, processing: confirmed.running, dialog };
}
