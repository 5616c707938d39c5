import type { ScrollViewProps } from 'react-native';

/** Dragging a thread closes the keyboard. */
export const DISMISS_KEYBOARD: ScrollViewProps['keyboardDismissMode'] = 'on-drag';
