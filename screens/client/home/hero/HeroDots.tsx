import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { radius, space, TOUCH_SIZE } from '@/ui/layout';
import { isMotionReduced } from '@/ui/motion/isMotionReduced';
import { Pressable } from '@/ui/Pressable';
import { useAppTheme } from '@/ui/theme/theme';

interface HeroDotsProps {
  count: number;
  active: number;
  onChoose: (index: number) => void;
}

export function HeroDots({ count, active, onChoose }: HeroDotsProps) {
  return (
    <View style={styles.dots}>
      {Array.from({ length: count }, (_, index) => (
        <Pressable
          key={index}
          accessibilityLabel={`Slide ${index + 1} of ${count}`}
          selected={index === active}
          onPress={() => onChoose(index)}
          style={styles.touchArea}
        >
          <Dot isActive={index === active} />
        </Pressable>
      ))}
    </View>
  );
}

function Dot({ isActive }: { isActive: boolean }) {
  const { colors } = useAppTheme();
  const toValue = isActive ? 22 : 8;
  const [width] = useState(() => new Animated.Value(toValue));
  useEffect(() => {
    const duration = isMotionReduced() ? 0 : 200;
    const change = Animated.timing(width, { toValue, duration, useNativeDriver: false });
    change.start();
    return () => change.stop();
  }, [width, toValue]);
  const look = isActive
    ? { backgroundColor: colors.brandDark }
    : { backgroundColor: colors.soft, opacity: 0.5 };
  return <Animated.View style={[styles.dot, look, { width }]} />;
}

const styles = StyleSheet.create({
  // The touch areas of the dots extend into the gap below.
  dots: { flexDirection: 'row', justifyContent: 'center', marginTop: -space.xs, marginBottom: -space.md },
  touchArea: {
    minWidth: 28,
    height: TOUCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: radius.round,
  },
  dot: { height: 8, borderRadius: radius.round },
});
