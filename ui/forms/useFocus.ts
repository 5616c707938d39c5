import { useState } from 'react';
import type { TextInputProps } from '@/ui/TextInput';

type FocusHandlers = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** Whether an input has the focus, and the handlers that tell. The caller's own are called too. */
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
