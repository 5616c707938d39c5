import { router, type Href } from 'expo-router';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * Returns functions that open the staff inbox or one of its threads. Administrators who aren't allowed to read staff messages get
 * an alert instead.
 */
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
