import { router, type Href } from 'expo-router';
import type { PressableProps } from 'react-native';

/**
 * Makes a control open a page. In browsers it is a link, which also opens in a new tab. `open` replaces what a plain
 * press does.
 */
export function linkTo(page: Href, open?: PressableProps['onPress']): PressableProps {
  return { onPress: open ?? (() => router.push(page)) };
}
