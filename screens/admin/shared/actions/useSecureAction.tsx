import { useState, type ReactNode } from 'react';
import { AdminSecureActionModal } from '@/shell/AdminSecureActionModal';
import { type AlertText, notifyAlert } from '@/shell/dialogs';
import { notifyFailure } from '@/shell/notifyFailure';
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

  const confirmed = useAction(
    async ({ onConfirm, done }: PendingSecureAction) => {
      await onConfirm();
      setAsking(false);
      if (done) notifyAlert(...done);
    },
    (error, { failed, staysOnFailure, afterFailure }) => {
      if (!failed) throw error;
      if (!staysOnFailure) setAsking(false);
      const [title, text] = typeof failed === 'function' ? failed(error) : failed;
      notifyFailure(error, title, text, `${title}:`, afterFailure);
    },
  );

  function ask(next: PendingSecureAction) {
    if (confirmed.running) return;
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
        if (!confirmed.running || action.closableWhileRunning) setAsking(false);
      }}
      onConfirm={() => confirmed.run(action)}
    />
  );
  return { ask, processing: confirmed.running, dialog };
}
