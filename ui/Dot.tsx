import { View, type StyleProp, type ViewStyle } from 'react-native';

/** A small coloured dot: in a legend, or as a mark on a row. */
export function Dot({
  color,
  size = 10,
  style,
}: {
  color: string;
  size?: number;
  style?: StyleProp<ViewStyle>;
}) {
  return <View style={[{ width: size, height: size, borderRadius: size, backgroundColor: color }, style]} />;
}
