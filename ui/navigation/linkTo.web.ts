import { Link, router, type Href } from 'expo-router';
import type { MouseEvent } from 'react';

export function linkTo(page: Href, open?: (event: MouseEvent) => void) {
  return {
    accessibilityRole: 'link',
    href: toUrl(page),
    onPress(event: MouseEvent) {
      // If a modifier key is held down, the browser opens the link in another tab or window, or saves it.
      if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
      event.preventDefault();
      if (open) open(event);
      else router.push(page);
    },
  };
}

/** Removes the router's own group names, such as "(admin)", which aren't part of URLs. */
function toUrl(page: Href): string {
  const [, path = '', rest = ''] = /^([^?#]*)(.*)$/s.exec(Link.resolveHref(page)) ?? [];
  return (path.replace(/\/\([^/]*\)(?=\/|$)/g, '') || '/') + rest;
}
