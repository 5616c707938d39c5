import { getWorkStatusBadge } from '@/screens/admin/shared/work/workStatus';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';

/** The derived status of an activity, a work phase or a project. */
export function WorkBadge({ status }: { status: string }) {
  return <AdminStatusBadge {...getWorkStatusBadge(status)} />;
}
