import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

/**
 * The logo mark: a seedling in the shape of a T, 48 by 48. The app's icon has the same shape, and so does the logo that
 * `public/index.html` shows while the app loads.
 */
export const MARK_PATH =
  'M3 7h11c6.5 0 10 3.8 10 9 0-5.2 3.5-9 10-9h11c0 9.5-6 15-13.5 15H28v16a4 4 0 0 1-8 0V22h-3.5C9 22 3 16.5 3 7z';

function LogoMark({ size, color }: { size: number; color: string }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 48 48">
      <Path fill={color} d={MARK_PATH} />
    </Svg>
  );
}

/** The logo mark beside Tavrel's name. Both are white in the dark theme. */
export function Logo() {
  const { colors, isDark } = useAppTheme();
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel="Tavrel Environmental Services"
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        width: 176,
        height: 46,
        gap: 8,
      }}
    >
      <LogoMark size={42} color={isDark ? '#FFFFFF' : colors.brandDark} />
      <Text
        aria-hidden
        style={{
          fontSize: 30,
          lineHeight: 46,
          fontWeight: '600',
          letterSpacing: -0.5,
          color: isDark ? '#FFFFFF' : colors.text,
        }}
      >
        Tavrel
      </Text>
    </View>
  );
}
