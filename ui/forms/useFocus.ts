import { useState } from 'react';
import type { TextInputProps } from '@/ui/TextInput';

type FocusHandlers = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/**
 * Whether an input has the focus, with the handlers that keep track of it. The caller's own handlers are called too.
 */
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
