import { AdminDesktopShell } from '@/shell/admin/AdminDesktopShell';
import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminClientMessagesScreen() {
  return (
    <AdminDesktopShell title="Client Messages">
      <NotBuiltYet title="Client messages" />
    </AdminDesktopShell>
  );
}
