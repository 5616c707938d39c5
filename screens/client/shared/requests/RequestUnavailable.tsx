import { backToRequests } from '@/screens/client/shared/requests/backToRequests';
import { useAppTheme } from '@/shell/theme';
import { AdminEmptyState } from '@/ui/admin/AdminEmptyState';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';

/** Stands in for a request that can't be shown, and says why. */
export function RequestUnavailable({ title, reason }: { title: string; reason: string }) {
  const { colors } = useAppTheme();
  return (
    <AdminEmptyState
      icon={<Icon name="alert-circle" color={colors.brandDark} />}
      title={title}
      description={reason}
      action={<Button small label="Back to Requests" onPress={backToRequests} />}
    />
  );
}
