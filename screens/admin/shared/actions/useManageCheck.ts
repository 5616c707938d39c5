import type { AdminRequirement } from '@/company/access/adminPermissionKeys';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';

/**
 * The test with which a press begins that would change something: `if (!mayManage()) return;`. Whoever lacks the
 * permission reads `refusal` in the alert "View-only access".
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
