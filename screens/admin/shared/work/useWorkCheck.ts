import { useManageCheck } from '@/screens/admin/shared/actions/useManageCheck';

/** Returns a function that checks the permission to change a project's work. Every handler must call it first. */
export function useWorkCheck(): () => boolean {
  return useManageCheck('projects_manage', 'Your admin access does not allow project workflow changes.');
}
