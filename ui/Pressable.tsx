import type { ReactNode, Ref } from 'react';
import {
  // oxlint-disable-next-line no-restricted-imports -- the one place that gives it a role, a name for the chosen one and its looks
  Pressable as NativePressable,
  type PressableProps as NativePressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { pressableTraits } from '@/ui/styles/pressableTraits';

export interface PressableProps extends Omit<NativePressableProps, 'children' | 'style'> {
  ref?: Ref<View>;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /**
   * Whether it is the chosen one of several, such as filters, tabs or pages. Screen readers say so; the look is up to
   * the caller.
   */
  selected?: boolean;
  /** How far it dims while it is pressed. */
  pressedOpacity?: number;
  /** How far it shrinks while it is pressed. */
  pressedScale?: number;
  /** How far it dims while it is disabled. */
  disabledOpacity?: number;
}

/**
 * Everything that can be pressed. It has the role of a button unless given another, and reacts to the pointer and to a
 * press.
 */
export function Pressable({
  style,
  selected,
  disabled,
  accessibilityRole = 'button',
  pressedOpacity = 0.9,
  pressedScale,
  disabledOpacity = 0.55,
  ...props
}: PressableProps) {
  const { isDark } = useAppTheme();
  return (
    <NativePressable
      accessibilityRole={accessibilityRole}
      disabled={disabled}
      {...pressableTraits(accessibilityRole, selected)}
      {...props}
      style={(state) => [
        !disabled && isHovered(state) && { filter: isDark ? 'brightness(1.14)' : 'brightness(0.975)' },
        style,
        disabled ? { opacity: disabledOpacity } : state.pressed && { opacity: pressedOpacity },
        state.pressed && pressedScale !== undefined && { transform: [{ scale: pressedScale }] },
      ]}
    />
  );
}

/** Only browsers report a pointer over the control. */
function isHovered(state: { pressed: boolean; hovered?: boolean }) {
  return state.hovered === true && !state.pressed;
}
