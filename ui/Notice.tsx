import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { type AdminTone, getToneColors } from '@/ui/adminTones';
import { radius, space } from '@/ui/layout';
import { useAppTheme } from '@/shell/theme';

export interface NoticeProps {
  icon?: IconName;
  /** "warning" when absent. */
  tone?: AdminTone;
  children: string;
}

/** A line about the page itself, like why it may be out of date. Screen readers say it when it appears. */
export function Notice({ icon, tone = 'warning', children }: NoticeProps) {
  const { colors } = useAppTheme();
  const { bg, text } = getToneColors(tone, colors);
  return (
    <View role="status" style={[styles.notice, { backgroundColor: bg }]}>
      {icon && <Icon name={icon} size={16} color={text} />}
      <Text kind="label" style={[styles.text, { color: text }]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: space.md,
    borderRadius: radius.md,
  },
  text: { flex: 1 },
});
