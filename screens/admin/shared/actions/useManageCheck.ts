import type { AdminRequirement } from '@/company/access/adminPermissionKeys';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * Returns a function that checks the administrator's permission. Every handler must call it before changing anything:
 * `if (!mayManage()) return;`. If the permission is missing, it shows the alert "View-only access" with `refusal` as its text.
 */
export function useManageCheck(
  permission: Extract<AdminRequirement, `${string}_manage`>,
  refusal: string,
): () => boolean {
  const { hasPermission } = useAdminAccess();
  return () => {
    if (hasPermission(permission)) return true;
    notifyAlert('View-only access', refusal);
    return false;
  };
}
