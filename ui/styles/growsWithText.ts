import type { TextStyle } from 'react-native';

/** For a field of several lines that shows all of its text. On phones every such field does. */
export const growsWithText: TextStyle = {};
