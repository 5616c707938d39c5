import type { ReactNode } from 'react';
import { KeyboardAvoidingView, type StyleProp, type ViewStyle } from 'react-native';

export interface AboveKeyboardProps {
  /** The distance between the top of the screen and the top of this component. */
  offset?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Keeps its content above the on-screen keyboard. */
export function AboveKeyboard({ offset = 0, style, children }: AboveKeyboardProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      keyboardVerticalOffset={offset}
      pointerEvents="box-none"
      style={style}
    >
      {children}
    </KeyboardAvoidingView>
  );
}
