import type { ScrollViewProps } from 'react-native';

/** Dragging a conversation puts the keyboard away. */
export const DISMISS_KEYBOARD: ScrollViewProps['keyboardDismissMode'] = 'on-drag';
