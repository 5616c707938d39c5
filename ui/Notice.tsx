import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '@/ui/Icon';
import { radius, space } from '@/ui/layout';
import { useAnnouncement } from '@/ui/spoken/liveRegion';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';
import { type AdminTone, getToneColors } from '@/ui/theme/tones';

export interface NoticeProps {
  icon?: IconName;
  /** Defaults to "warning". */
  tone?: AdminTone;
  style?: StyleProp<ViewStyle>;
  children: string;
}

/**
 * A line about the page itself, such as why its data may be stale, or what an action has done. Screen readers read it out when it
 * appears and when it changes.
 */
export function Notice({ icon, tone = 'warning', style, children }: NoticeProps) {
  const { colors } = useAppTheme();
  const { bg, text } = getToneColors(tone, colors);
  const announced = useAnnouncement(children);
  return (
    <View role="status" {...announced} style={[styles.notice, { backgroundColor: bg }, style]}>
      {icon && (
        <View style={styles.icon}>
          <Icon name={icon} size={17} color={text} />
        </View>
      )}
      <Text style={[styles.text, { color: text }, tone !== 'default' && styles.coloured]}>{children}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    gap: 10,
    paddingHorizontal: space.lg,
    paddingVertical: 12,
    borderRadius: radius.lg,
  },
  // Centres the icon on the first line.
  icon: { paddingTop: 1.5 },
  text: { flex: 1, minWidth: 0, fontSize: 13.5, lineHeight: 20, fontWeight: '500' },
  // Coloured text on a tinted background is hard to read if the letters are thin.
  coloured: { fontWeight: '600' },
});
