import { useAdminAccess } from '@/session/AdminAccessProvider';

/** Whether the administrator is allowed to change requests. Without this permission, they can only read the page. */
export function useMayManage(): boolean {
  return useAdminAccess().hasPermission('requests_manage');
}
