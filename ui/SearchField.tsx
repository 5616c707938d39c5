import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Icon } from '@/ui/Icon';
import { TextInput, type TextInputProps } from '@/ui/TextInput';
import { radius } from '@/ui/layout';
import { useAppTheme } from '@/shell/theme';

export interface SearchFieldProps extends Omit<TextInputProps, 'style'> {
  /** Of the box around the input. */
  style?: StyleProp<ViewStyle>;
}

/** A search box: start with `searchInputGuardProps`, then `value`, `onChangeText` and `placeholder`. */
export function SearchField({ style, ...input }: SearchFieldProps) {
  const { colors } = useAppTheme();
  return (
    <View style={[styles.box, { backgroundColor: colors.input, borderColor: colors.border }, style]}>
      <Icon name="search" size={18} color={colors.iconMuted} />
      <TextInput accessibilityLabel={input.placeholder} {...input} style={styles.input} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 50,
    paddingLeft: 14,
    borderWidth: 1,
    borderRadius: radius.lg,
  },
  input: { flex: 1, minWidth: 0, alignSelf: 'stretch', paddingVertical: 0, paddingRight: 14, fontSize: 14 },
});
