import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

export interface ProgressCircleProps {
  /** From 0 to 100. */
  value?: number;
  large?: boolean;
}

/** A percentage as a ring that fills clockwise from the top, with the number in the middle. */
export function ProgressCircle({ value = 0, large = false }: ProgressCircleProps) {
  const { colors } = useAppTheme();
  const share = Math.min(Math.max(value, 0), 100);
  const [size, strokeWidth] = large ? [82, 7] : [50, 5];
  const ring = { cx: size / 2, cy: size / 2, r: (size - strokeWidth) / 2, strokeWidth, fill: 'none' };
  const length = 2 * Math.PI * ring.r;
  return (
    <View style={[styles.place, { width: size, height: size }]}>
      <View aria-hidden style={[StyleSheet.absoluteFill, styles.fromTop]}>
        <Svg width={size} height={size}>
          <Circle {...ring} stroke={colors.border} />
          {/* At 0, the round line caps would still show a dot. */}
          {share > 0 && (
            <Circle
              {...ring}
              stroke={colors.purple}
              strokeLinecap="round"
              strokeDasharray={[(length * share) / 100, length]}
            />
          )}
        </Svg>
      </View>
      <Text maxFontSizeMultiplier={1.1} style={large ? styles.large : styles.small}>{`${share}%`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', justifyContent: 'center' },
  fromTop: { transform: [{ rotate: '-90deg' }] },
  small: { fontSize: 11, lineHeight: 16, fontWeight: '700' },
  large: { fontSize: 18, lineHeight: 26, fontWeight: '700' },
});
