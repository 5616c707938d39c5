import { router, type Href } from 'expo-router';
import type { PressableProps } from 'react-native';

/**
 * Returns the props that make a control open a page. In browsers, the control is then a link, which can also be opened in a new
 * tab. `open` replaces the action of an ordinary press.
 */
export function linkTo(page: Href, open?: PressableProps['onPress']): PressableProps {
  return { onPress: open ?? (() => router.push(page)) };
}
