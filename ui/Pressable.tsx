import type { ReactNode, Ref } from 'react';
import {
  Pressable as NativePressable,
  type PressableProps as NativePressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import { pressBySpace } from '@/ui/pressBySpace';
import { useAppTheme } from '@/shell/theme';

export interface PressableProps extends Omit<NativePressableProps, 'children' | 'style'> {
  ref?: Ref<View>;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** How far it dims while it is pressed. */
  pressedOpacity?: number;
  /** How far it dims while it is disabled; 1 when the parts inside show it themselves. */
  disabledOpacity?: number;
}

/** Whatever can be pressed: a button unless it says otherwise, lit under the pointer and dimmed by the press. */
export function Pressable({
  style,
  disabled,
  accessibilityRole = 'button',
  pressedOpacity = 0.9,
  disabledOpacity = 0.55,
  ...props
}: PressableProps) {
  const { isDark } = useAppTheme();
  return (
    <NativePressable
      accessibilityRole={accessibilityRole}
      disabled={disabled}
      {...pressBySpace(accessibilityRole)}
      {...props}
      style={(state) => [
        !disabled && isHovered(state) && { filter: isDark ? 'brightness(1.14)' : 'brightness(0.975)' },
        style,
        disabled ? { opacity: disabledOpacity } : state.pressed && { opacity: pressedOpacity },
      ]}
    />
  );
}

/** Only browsers report the pointer above. */
function isHovered(state: { pressed: boolean; hovered?: boolean }) {
  return state.hovered === true && !state.pressed;
}
