import { router, type Href } from 'expo-router';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/** The ways from the workspace into the staff's threads. Whoever may not read them is told so. */
export function useOpenMessages() {
  const mayRead = useAdminAccess().hasPermission('staff_messages');

  function open(route: Href) {
    if (mayRead) router.push(route);
    else notifyAlert('Messages unavailable', 'Staff Messages is not included in your admin access.');
  }

  return {
    mayRead,
    openInbox: (params: { staffId: string; staffName: string } | { teamId: string; teamName: string }) =>
      open({ pathname: '/(admin)/staff-messages', params }),
    openThread: (id: string) => open({ pathname: '/(admin)/staff-messages/[id]', params: { id } }),
  };
}
