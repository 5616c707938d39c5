import { View, type StyleProp, type ViewStyle } from 'react-native';
import { useAppTheme } from '@/ui/theme/theme';

const SIZE = 9;

/** Marks what hasn't been read. Screen readers say so. */
export function UnreadDot({ style }: { style?: StyleProp<ViewStyle> }) {
  const { colors } = useAppTheme();
  return (
    <View
      role="img"
      aria-label="Unread"
      style={[{ width: SIZE, height: SIZE, borderRadius: SIZE, backgroundColor: colors.brand }, style]}
    />
  );
}
