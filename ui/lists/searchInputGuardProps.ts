import type { TextInputProps } from 'react-native';

/**
 * Turns off completion, correction and the autofill of passwords and contacts for search fields. Spread it before the
 * field's own props.
 */
export const searchInputGuardProps = {
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  textContentType: 'none',
  importantForAutofill: 'no',
  inputMode: 'search',
  role: 'searchbox',
} satisfies TextInputProps;
