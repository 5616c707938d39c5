import { getStatusLook } from '@/screens/client/shared/delivery/statusLooks';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';

/** Shows the status of an activity, a work phase or a project. */
export function StatusBadge({ status }: { status: string }) {
  const { label, tone } = getStatusLook(status);
  return <AdminStatusBadge label={label} tone={tone} />;
}
