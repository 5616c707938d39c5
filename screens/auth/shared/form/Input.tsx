import { fieldFrame } from '@/screens/auth/shared/form/fieldFrame';
import { useFocus } from '@/ui/forms/useFocus';
import { TextInput, type TextInputProps } from '@/ui/TextInput';
import { useAppTheme } from '@/ui/theme/theme';

/** The plain text field of the sign-in forms. */
export function Input(props: TextInputProps) {
  const { colors } = useAppTheme();
  const { isFocused, focusHandlers } = useFocus(props);
  return (
    <TextInput
      accessibilityLabel={props.placeholder ?? 'Text input'}
      style={{ ...fieldFrame(colors, isFocused), paddingHorizontal: 16, fontSize: 16 }}
      {...props}
      {...focusHandlers}
    />
  );
}
