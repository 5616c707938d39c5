import { StyleSheet } from 'react-native';
import { Card } from '@/ui/Card';
import { space } from '@/ui/layout';
import { Text } from '@/ui/Text';
import { ON_BRAND } from '@/ui/theme/palettes';
import { useAppTheme } from '@/ui/theme/theme';
import { toJsDate } from '@/values/calendarDays';
import { formatCount } from '@/values/counts';
import { formatDayOfMonth, formatMonth, formatWeekday } from '@/values/deviceTimes';

export const CARD_WIDTH = 92;

interface DateCardProps {
  day: string;
  /** How many activities the day has, whatever their status. */
  count: number;
  isToday: boolean;
  selected: boolean;
  onSelect: (day: string) => void;
}

export function DateCard({ day, count, isToday, selected, onSelect }: DateCardProps) {
  const { colors } = useAppTheme();
  const date = toJsDate(day);
  const activities = count > 0 ? formatCount(count, 'activity', 'activities') : 'Nothing';
  const ink = (color: string) => ({ color: selected ? ON_BRAND : color });
  return (
    <Card
      selected={selected}
      onPress={() => onSelect(day)}
      style={[
        styles.card,
        (isToday || selected) && { borderColor: colors.brand },
        selected && [styles.raised, { backgroundColor: colors.brand }],
      ]}
    >
      <Text kind="eyebrow" style={ink(colors.muted)}>
        {formatMonth(date)}
      </Text>
      <Text kind="title" style={ink(colors.text)}>
        {formatDayOfMonth(date)}
      </Text>
      <Text kind="caption" style={ink(colors.muted)}>
        {formatWeekday(date)}
      </Text>
      <Text numberOfLines={1} style={[styles.count, ink(count > 0 ? colors.brandDark : colors.soft)]}>
        {activities}
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { width: CARD_WIDTH, alignItems: 'center', gap: 0, paddingHorizontal: 2, paddingVertical: 10 },
  raised: { boxShadow: '0 2px 6px rgba(15, 23, 42, 0.22)' },
  count: { marginTop: space.xs, fontSize: 11, lineHeight: 16, fontWeight: '600' },
});
