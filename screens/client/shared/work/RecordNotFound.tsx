import { useAppTheme } from '@/shell/theme';
import { Button, type ButtonProps } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { AdminEmptyState } from '@/ui/admin/AdminEmptyState';
import { useGoBack } from '@/ui/navigation/useGoBack';

interface RecordNotFoundProps {
  title: string;
  text: string;
  /** Leads to the list of such records. Without it the button goes back. */
  wayOut?: Pick<ButtonProps, 'label' | 'onPress'>;
}

/** Stands in for a record that the address names in vain. */
export function RecordNotFound({ title, text, wayOut }: RecordNotFoundProps) {
  const { colors } = useAppTheme();
  const goBack = useGoBack('/(client)/(tabs)/home');
  return (
    <AdminEmptyState
      icon={<Icon name="alert-circle" color={colors.brandDark} />}
      title={title}
      description={text}
      action={<Button small kind="secondary" label="Go Back" onPress={goBack} {...wayOut} />}
    />
  );
}
