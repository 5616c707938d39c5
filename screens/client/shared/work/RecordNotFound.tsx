import { useAppTheme } from '@/shell/theme';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { AdminEmptyState } from '@/ui/admin/AdminEmptyState';
import { useGoBack } from '@/ui/navigation/useGoBack';

/** Stands in for an activity or a concern that the address names in vain. */
export function RecordNotFound({ title, text }: { title: string; text: string }) {
  const { colors } = useAppTheme();
  const goBack = useGoBack('/(client)/(tabs)/home');
  return (
    <AdminEmptyState
      icon={<Icon name="alert-circle" color={colors.brandDark} />}
      title={title}
      description={text}
      action={<Button small label="Go Back" onPress={goBack} />}
    />
  );
}
