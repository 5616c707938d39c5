import { StyleSheet } from 'react-native';
import { Button, type ButtonProps } from '@/ui/Button';

export interface SheetButtonsProps extends Pick<
  ButtonProps,
  'label' | 'kind' | 'icon' | 'running' | 'disabled' | 'onPress'
> {
  onCancel: () => void;
  /** For a cancel button with another label, or one that stays enabled while the action runs. */
  cancel?: Partial<Pick<ButtonProps, 'label' | 'disabled'>>;
}

/** The footer of a form: "Cancel", and the main button, which takes the rest of the room. */
export function SheetButtons({ onCancel, cancel, ...main }: SheetButtonsProps) {
  return (
    <>
      <Button kind="secondary" label="Cancel" disabled={main.running} onPress={onCancel} {...cancel} />
      <Button {...main} style={styles.main} />
    </>
  );
}

const styles = StyleSheet.create({ main: { flex: 1 } });
