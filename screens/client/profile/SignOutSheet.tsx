import { notifyFailure } from '@/shell/notifyFailure';
import { useSignOut } from '@/shell/useSignOut';
import { Button } from '@/ui/Button';
import { Sheet } from '@/ui/sheets/Sheet';
import { useAction } from '@/ui/useAction';

/** Goes with the page when the session has ended, and stays open when it hasn't. */
export function SignOutSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const signOut = useAction(useSignOut(), (error) =>
    notifyFailure(error, 'Sign Out Failed', 'Unable to sign out right now.', 'Sign out error:'),
  );
  return (
    <Sheet
      kind="question"
      visible={visible}
      title="Sign out?"
      message="This will end this session on your device. You can sign in again anytime."
      running={signOut.running}
      onClose={onClose}
      footer={
        <>
          <Button kind="secondary" label="Cancel" disabled={signOut.running} onPress={onClose} />
          <Button
            kind="danger"
            label="Sign Out"
            running={signOut.running}
            onPress={() => void signOut.run()}
          />
        </>
      }
    />
  );
}
