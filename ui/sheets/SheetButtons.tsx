import { StyleSheet } from 'react-native';
import { Button, type ButtonProps } from '@/ui/Button';

export interface SheetButtonsProps extends Pick<
  ButtonProps,
  'label' | 'kind' | 'running' | 'disabled' | 'onPress'
> {
  onCancel: () => void;
}

/** The footer of a form: "Cancel", and its main button with the rest of the room. */
export function SheetButtons({ onCancel, ...main }: SheetButtonsProps) {
  return (
    <>
      <Button kind="secondary" label="Cancel" disabled={main.running} onPress={onCancel} />
      <Button {...main} style={styles.main} />
    </>
  );
}

const styles = StyleSheet.create({ main: { flex: 1 } });
