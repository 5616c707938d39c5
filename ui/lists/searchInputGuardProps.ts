import type { TextInputProps } from 'react-native';

/** Keeps completion, correction and the autofill of passwords and contacts out of search fields. Goes before their own settings. */
export const searchInputGuardProps = {
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  textContentType: 'none',
  importantForAutofill: 'no',
  inputMode: 'search',
  role: 'searchbox',
} satisfies TextInputProps;
