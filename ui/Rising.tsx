import { useEffect, useState, type ReactNode } from 'react';
import { Animated, Easing, Platform, type ViewProps } from 'react-native';

interface RisingProps extends ViewProps {
  /** How far below its place it starts; above it when negative. */
  from?: number;
  /** Also fades in, where nothing around it does. */
  fades?: boolean;
  children: ReactNode;
}

/** Comes up a little way as it appears. */
export function Rising({ from = 40, fades = false, style, ...props }: RisingProps) {
  const [progress] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const rise = Animated.timing(progress, {
      toValue: 1,
      duration: 220,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: Platform.OS !== 'web',
    });
    rise.start();
    return () => rise.stop();
  }, [progress]);

  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [from, 0] });
  return (
    <Animated.View
      {...props}
      style={[style, fades && { opacity: progress }, { transform: [{ translateY }] }]}
    />
  );
}
