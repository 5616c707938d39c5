import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

export interface ClockTimeProps {
  children: string;
  small?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The time of a notice, with a clock icon before it. It wraps if it is too long for its line. */
export function ClockTime({ children, small, style }: ClockTimeProps) {
  const { colors } = useAppTheme();
  return (
    <View style={[styles.line, style]}>
      <Icon name="clock" size={13} color={colors.iconMuted} />
      <Text kind="caption" muted style={[styles.text, small && styles.small]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  text: { flexShrink: 1 },
  small: { fontSize: 11 },
});
