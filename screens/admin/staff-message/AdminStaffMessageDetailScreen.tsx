import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function AdminStaffMessageDetailScreen() {
  return <NotBuiltYet title="This conversation" />;
}
