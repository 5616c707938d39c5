import { useSignOut } from '@/shell/useSignOut';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { Sheet } from '@/ui/sheets/Sheet';
import { SheetButtons } from '@/ui/sheets/SheetButtons';

/** Stays open if signing out fails. After signing out, it disappears together with the page. */
export function SignOutSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { signingOut, signOut } = useSignOut((error) =>
    notifyFailure(error, 'Sign Out Failed', 'Unable to sign out right now.', 'Sign out error:'),
  );
  return (
    <Sheet
      kind="question"
      visible={visible}
      title="Sign out?"
      message="This will end this session on your device. You can sign in again anytime."
      running={signingOut}
      onClose={onClose}
      footer={<SheetButtons kind="danger" label="Sign Out" running={signingOut} onPress={signOut} />}
    />
  );
}
