import { StyleSheet, View } from 'react-native';
import { useTrackerLayout } from '@/screens/client/projects/trackerLayout';
import { useAppTheme } from '@/shell/theme';
import { Icon } from '@/ui/Icon';
import { radius, space, TOUCH_SIZE } from '@/ui/layout';
import { Pressable } from '@/ui/Pressable';
import { Text } from '@/ui/Text';

const MODES = [
  { value: 'calendar', label: 'Calendar', icon: 'calendar' },
  { value: 'project', label: 'Projects', icon: 'folder' },
] as const;

export type TrackerViewMode = (typeof MODES)[number]['value'];

interface ViewModeToggleProps {
  mode: TrackerViewMode;
  onChange: (mode: TrackerViewMode) => void;
}

export function ViewModeToggle({ mode, onChange }: ViewModeToggleProps) {
  const { colors, isDark } = useAppTheme();
  const { isDesktop } = useTrackerLayout();
  // What is raised is the lighter of the two.
  const [ground, raised] = isDark ? [colors.card, colors.surface] : [colors.surface, colors.card];
  return (
    <View
      accessibilityRole="tablist"
      accessibilityLabel="View"
      style={[styles.toggle, isDesktop && styles.short, { backgroundColor: ground }]}
    >
      {MODES.map(({ value, label, icon }) => {
        const isOn = value === mode;
        return (
          <Pressable
            key={value}
            accessibilityRole="tab"
            selected={isOn}
            onPress={() => onChange(value)}
            style={[styles.tab, isOn && { backgroundColor: raised, borderColor: colors.border }]}
          >
            <Icon name={icon} size={16} color={isOn ? colors.brandDark : colors.muted} />
            <Text style={[styles.label, { color: isOn ? colors.text : colors.muted }]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  toggle: { flexDirection: 'row', padding: space.xs, borderRadius: radius.lg },
  short: { width: 330 },
  tab: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.sm,
    minHeight: TOUCH_SIZE,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: radius.md,
  },
  label: { fontWeight: '600' },
});
