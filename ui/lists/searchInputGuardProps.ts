import type { TextInputProps } from 'react-native';

/** What every `SearchField` sets: no completion, correction or autofill, and the keyboard for searching. */
export const searchInputGuardProps = {
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  textContentType: 'none',
  importantForAutofill: 'no',
  inputMode: 'search',
  role: 'searchbox',
} satisfies TextInputProps;
