import { useState } from 'react';
import type { TextInputProps } from '@/ui/TextInput';

type FocusHandlers = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** Tracks whether an input has the focus. The returned handlers also call the given `onFocus` and `onBlur`. */
export function useFocus({ onFocus, onBlur }: FocusHandlers) {
  const [isFocused, setFocused] = useState(false);
  const focusHandlers: FocusHandlers = {
    onFocus: (event) => {
      setFocused(true);
      onFocus?.(event);
    },
    onBlur: (event) => {
      setFocused(false);
      onBlur?.(event);
    },
  };
  return { isFocused, focusHandlers };
}
