import { Link, router, type Href } from 'expo-router';
import type { MouseEvent } from 'react';

export function linkTo(page: Href, open?: (event: MouseEvent) => void) {
  return {
    accessibilityRole: 'link',
    href: addressOf(page),
    onPress(event: MouseEvent) {
      // With one of these keys the browser opens the link in another tab or window, or saves it.
      if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
      event.preventDefault();
      if (open) open(event);
      else router.push(page);
    },
  };
}

/** The router's own names of groups, like "(admin)", aren't part of an address. */
function addressOf(page: Href): string {
  const [, path = '', rest = ''] = /^([^?#]*)(.*)$/s.exec(Link.resolveHref(page)) ?? [];
  return (path.replace(/\/\([^/]*\)(?=\/|$)/g, '') || '/') + rest;
}
