import { useManageCheck } from '@/screens/admin/shared/actions/useManageCheck';

/** Returns the test with which every press that would change a project's work begins. */
export function useWorkCheck(): () => boolean {
  return useManageCheck('projects_manage', 'Your admin access does not allow project workflow changes.');
}
