import { router, type Href } from 'expo-router';
import { leaveForTab } from '@/ui/forms/unsavedEntries';
import { afterStep } from '@/ui/navigation/browserHistory';

/**
 * Opens a tab from above the lowest ones, and closes all pages but the lowest, or just the `count` highest ones. Done in
 * one step, the tab would replace the entry below it in the browser's history, and "back" would skip a page or leave the
 * app.
 */
export function openTab(tab: Href, count?: number) {
  leaveForTab(() => closeUpTo(tab, count), count);
}

function closeUpTo(tab: Href, count?: number) {
  if (router.canDismiss()) {
    afterStep(() => router.push(tab));
    if (count) router.dismiss(count);
    else router.dismissAll();
  } else {
    router.dismissTo(tab);
  }
}
