import { NavigationContext, type NavigationProp, type ParamListBase } from 'expo-router/react-navigation';
import { use, useEffect } from 'react';

type Page = NavigationProp<ParamListBase>;

/** How many forms hold each page. */
const locks = new Map<Page, number>();

export function useSwipeLock(isWanted: boolean) {
  const page = use(NavigationContext);
  useEffect(() => {
    if (!isWanted || !page) return undefined;
    const pages = listAround(page);
    pages.forEach((each) => lock(each, 1));
    return () => pages.forEach((each) => lock(each, -1));
  }, [isWanted, page]);
}

/** A group of pages may have been opened above another one: a swipe that its own page doesn't take closes the group. */
function listAround(page: Page): Page[] {
  const parent = page.getParent();
  return parent ? [page, ...listAround(parent)] : [page];
}

function lock(page: Page, change: 1 | -1) {
  const before = locks.get(page) ?? 0;
  const after = before + change;
  if (after > 0) locks.set(page, after);
  else locks.delete(page);
  if (before === 0 || after === 0) page.setOptions({ gestureEnabled: after === 0 });
}
