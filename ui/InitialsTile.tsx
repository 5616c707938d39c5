import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { Text } from '@/ui/Text';
import { radius, TOUCH_SIZE } from '@/ui/layout';
import { getInitials } from '@/values/initials';

/** Stands for a company or a person at the head of a row, beside the name. */
export function InitialsTile({ name }: { name: string }) {
  const { colors } = useAppTheme();
  return (
    <View aria-hidden style={[styles.tile, { backgroundColor: colors.brandSoft }]}>
      <Text style={[styles.letters, { color: colors.brandDark }]}>{getInitials(name)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: TOUCH_SIZE,
    height: TOUCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  letters: { fontWeight: '700' },
});
