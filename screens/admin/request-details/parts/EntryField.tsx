import { StyleSheet } from 'react-native';
import { useMayManage } from '@/screens/admin/request-details/state/useMayManage';
import { DateField, type DateFieldProps } from '@/ui/forms/DateField';
import { TextField, type TextFieldProps } from '@/ui/forms/TextField';
import { growsWithText } from '@/ui/styles/growsWithText';
import { useAppTheme } from '@/ui/theme/theme';

/** A text field that is read more often than edited. It keeps its text colour while locked, and grows to show long text in full. */
export function EntryField(field: TextFieldProps) {
  const { colors } = useAppTheme();
  return (
    <TextField
      {...field}
      placeholder={usePlaceholder(field.placeholder)}
      style={[{ color: colors.text }, field.multiline && [styles.lines, growsWithText]]}
    />
  );
}

export function EntryDateField(field: DateFieldProps) {
  return <DateField {...field} placeholder={usePlaceholder(field.placeholder)} />;
}

/** Placeholders ask for an entry, so administrators who can't make one get another text. */
function usePlaceholder(placeholder: string | undefined) {
  return useMayManage() ? placeholder : 'Not set';
}

const styles = StyleSheet.create({ lines: { minHeight: 76 } });
