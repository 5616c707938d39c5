import { type EmitterSubscription, Keyboard } from 'react-native';

let waiting: EmitterSubscription | undefined;

/** iOS leaves a field of several lines under the keyboard. This is the moment to scroll to it: the page has shrunk. */
export function whenKeyboardIsOpen(show: () => void) {
  waiting?.remove();
  if (Keyboard.isVisible()) {
    show();
    return;
  }
  waiting = Keyboard.addListener('keyboardDidShow', () => {
    waiting?.remove();
    show();
  });
}
