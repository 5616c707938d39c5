import type { ScrollViewProps, TextStyle } from 'react-native';

/** Dragging a conversation puts the keyboard away. */
export const DISMISS_KEYBOARD: ScrollViewProps['keyboardDismissMode'] = 'on-drag';

/** A field of several lines grows with its text by itself. */
export const GROWS_WITH_TEXT: { style?: TextStyle; rows?: number } = {};
