import type { TextInputProps } from 'react-native';

/** The props of every `SearchField`: no autocomplete, spell checking or autofill, and a keyboard for searching. */
export const searchInputGuardProps = {
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  textContentType: 'none',
  importantForAutofill: 'no',
  inputMode: 'search',
  role: 'searchbox',
} satisfies TextInputProps;
