import { useSignOut } from '@/shell/useSignOut';
import { Button } from '@/ui/Button';
import { NotBuiltYet } from '@/ui/NotBuiltYet';
import { useAction } from '@/ui/useAction';

export function ProfileScreen() {
  const signOut = useAction(useSignOut());
  return (
    <NotBuiltYet title="Your profile">
      <Button
        kind="secondary"
        label="Sign out"
        running={signOut.running}
        onPress={() => void signOut.run()}
      />
    </NotBuiltYet>
  );
}
