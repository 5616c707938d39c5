import { useAdminAccess } from '@/session/AdminAccessProvider';
import { ADMIN_NAV_ITEMS } from '@/shell/admin/adminSections';

/** The sections that the signed-in administrator may open. */
export function useAdminSections() {
  const { loading, hasPermission } = useAdminAccess();
  return loading ? [] : ADMIN_NAV_ITEMS.filter(({ permission }) => hasPermission(permission));
}
