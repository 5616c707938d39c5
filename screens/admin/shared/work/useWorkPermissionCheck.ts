import { usePermissionCheck } from '@/screens/admin/shared/actions/usePermissionCheck';

/** Returns a function that checks the permission to change a project's work. Every handler must call it first. */
export function useWorkPermissionCheck(): () => boolean {
  return usePermissionCheck('projects_manage', 'Your admin access does not allow project workflow changes.');
}
