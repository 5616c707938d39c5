import { useManageCheck } from '@/screens/admin/shared/actions/useManageCheck';

/** With this begins every press that would change a project's work. */
export function useWorkCheck(): () => boolean {
  return useManageCheck('projects_manage', 'Your admin access does not allow project workflow changes.');
}
