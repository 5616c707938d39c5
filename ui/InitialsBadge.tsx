import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { Text } from '@/ui/Text';
import { type AdminTone, getToneColors } from '@/ui/admin/adminTones';
import { radius } from '@/ui/layout';

export interface InitialsBadgeProps {
  initials: string;
  /** "brand" when absent. */
  tone?: AdminTone;
}

/** Stands for a person or a company beside the name. Screen readers pass it by. */
export function InitialsBadge({ initials, tone = 'brand' }: InitialsBadgeProps) {
  const { colors } = useAppTheme();
  const { bg, text } = getToneColors(tone, colors);
  return (
    <View aria-hidden style={[styles.circle, { backgroundColor: bg }]}>
      <Text style={[styles.letters, { color: text }]}>{initials}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  circle: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.round,
  },
  letters: { fontWeight: '700' },
});
