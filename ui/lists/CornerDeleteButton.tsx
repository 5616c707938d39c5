import { StyleSheet } from 'react-native';
import { IconButton } from '@/ui/IconButton';
import { space } from '@/ui/layout';
import { useAppTheme } from '@/ui/theme/theme';

/** Deletes a row. It lies on top of the row instead of inside it, because screen readers skip a button within a button. */
export function CornerDeleteButton({ name, onDelete }: { name: string; onDelete: () => void }) {
  const { colors } = useAppTheme();
  return (
    <IconButton
      icon="trash-2"
      label={`Delete ${name}`}
      color={colors.iconMuted}
      onPress={onDelete}
      style={styles.button}
    />
  );
}

const styles = StyleSheet.create({
  button: { position: 'absolute', top: space.xs, right: space.xs },
});
