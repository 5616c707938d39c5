import { CLIENT_DIRECTORY } from '@/screens/admin/shared/clients/useClientLoad';
import { NotFound } from '@/ui/loading/NotFound';

export function ClientNotFound() {
  return <NotFound title="Client not found" home={CLIENT_DIRECTORY} />;
}
