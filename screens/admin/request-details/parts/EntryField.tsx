import { StyleSheet } from 'react-native';
import { TextField, type TextFieldProps } from '@/ui/forms/TextField';
import { growsWithText } from '@/ui/styles/growsWithText';
import { useAppTheme } from '@/ui/theme/theme';

/** A text field that is read more often than edited. It keeps its text colour while locked, and grows to show long text in full. */
export function EntryField(field: TextFieldProps) {
  const { colors } = useAppTheme();
  return (
    <TextField
      {...field}
      style={[{ color: colors.text }, field.multiline && [styles.lines, growsWithText]]}
    />
  );
}

const styles = StyleSheet.create({ lines: { minHeight: 76 } });
