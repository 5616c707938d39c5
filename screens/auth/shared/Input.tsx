import { useState } from 'react';
import type { TextInputProps } from '@/ui/TextInput';
import { TextInput } from '@/ui/TextInput';
import { fieldFrame } from '@/screens/auth/shared/fieldFrame';
import { useAppTheme } from '@/shell/theme';

/** The plain text field of the sign-in forms. */
export function Input(props: TextInputProps) {
  const { colors } = useAppTheme();
  const [focused, setFocused] = useState(false);
  return (
    <TextInput
      accessibilityLabel={props.placeholder ?? 'Text input'}
      style={{ ...fieldFrame(colors, focused), paddingHorizontal: 16, fontSize: 16 }}
      {...props}
      onFocus={(event) => {
        setFocused(true);
        props.onFocus?.(event);
      }}
      onBlur={(event) => {
        setFocused(false);
        props.onBlur?.(event);
      }}
    />
  );
}
