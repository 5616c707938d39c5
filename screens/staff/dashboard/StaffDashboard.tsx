import { useWorkspaceSignOut } from '@/shell/useSignOut';
import { Button } from '@/ui/Button';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffDashboard() {
  const { askAndSignOut, signingOut } = useWorkspaceSignOut('staff');
  return (
    <NotBuiltYet title="Your dashboard">
      <Button kind="secondary" label="Sign out" running={signingOut} onPress={() => void askAndSignOut()} />
    </NotBuiltYet>
  );
}
