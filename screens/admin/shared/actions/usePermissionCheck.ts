import type { AdminRequirement } from '@/company/access/adminPermissionKeys';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * Returns a function that checks a permission. If the permission is missing, the function shows `refusal` in an alert. Call it
 * first in every handler, for example `if (!mayManage()) return;`.
 */
export function usePermissionCheck(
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
