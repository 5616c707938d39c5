import { act, screen } from '@testing-library/react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/**
 * Swipes as over an iPhone's page. Of the stacks around it the innermost takes the swipe whose uppermost page allows it and
 * covers another one; the app hears of that when the page is gone.
 */
export function swipeBack(from: 'edge' | 'middle' = 'edge') {
  const page = listStacks(screen.UNSAFE_root)
    .map(listPages)
    .findLast((pages) => pages.length > 1 && allowsSwipe(pages.at(-1)!, from))
    ?.at(-1);
  act(() => void page?.props.onDismissed({ nativeEvent: { dismissCount: 1 } }));
}

const allowsSwipe = ({ props }: ReactTestInstance, from: 'edge' | 'middle') =>
  props.gestureEnabled !== false && (from === 'edge' || props.fullScreenSwipeEnabled !== 'false');

/** From the outermost to the one whose page is seen. */
function listStacks(around: ReactTestInstance): ReactTestInstance[] {
  const [stack] = around.findAll(({ type }) => String(type) === 'RNSScreenStack');
  const page = stack && listPages(stack).at(-1);
  return page ? [stack, ...listStacks(page)] : [];
}

const listPages = (stack: ReactTestInstance) =>
  stack.findAll(({ type }) => String(type) === 'RNSScreen', { deep: false });
