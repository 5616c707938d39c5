import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/Icon';
import { radius, TOUCH_SIZE } from '@/ui/layout';
import { isMotionReduced } from '@/ui/motion/isMotionReduced';
import { HAS_NATIVE_DRIVER } from '@/ui/motion/nativeDriver';
import { Pressable } from '@/ui/Pressable';
import { useAppTheme } from '@/ui/theme/theme';

/** The part of the touch area around the visible disc. */
export const AROUND_DISC = 5;

interface EdgeButtonProps {
  side: 'left' | 'right';
  label: string;
  visible: boolean;
  onPress: () => void;
}

/** A button over one end of the date strip. It fades in and out. */
export function EdgeButton({ side, label, visible, onPress }: EdgeButtonProps) {
  const { colors } = useAppTheme();
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: visible ? 1 : 0,
      duration: isMotionReduced() ? 0 : 1400,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: HAS_NATIVE_DRIVER,
    });
    fade.start();
    return () => fade.stop();
  }, [opacity, visible]);

  const scale = opacity.interpolate({ inputRange: [0, 1], outputRange: [0.94, 1] });
  return (
    <Animated.View
      aria-hidden={!visible}
      style={[styles.place, styles[side], !visible && styles.hidden, { opacity, transform: [{ scale }] }]}
    >
      <Pressable
        accessibilityLabel={label}
        disabled={!visible}
        disabledOpacity={1}
        onPress={onPress}
        style={styles.touchArea}
      >
        <View style={[styles.disc, { backgroundColor: colors.surface, borderColor: colors.border }]}>
          <Icon name={`chevron-${side}`} />
        </View>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', top: '50%', marginTop: -TOUCH_SIZE / 2 },
  left: { left: 0 },
  right: { right: 0 },
  hidden: { pointerEvents: 'none' },
  touchArea: { padding: AROUND_DISC, borderRadius: radius.round },
  disc: {
    width: TOUCH_SIZE - 2 * AROUND_DISC,
    height: TOUCH_SIZE - 2 * AROUND_DISC,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: radius.round,
  },
});
