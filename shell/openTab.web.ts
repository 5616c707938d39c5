import { router, type Href } from 'expo-router';
import { leaveForTab } from '@/ui/forms/unsavedEntries';
import { afterNavigation } from '@/ui/navigation/browserHistory';

/**
 * Opens a tab from a page on top of the tabs. Closes the topmost `count` pages, by default all except the first one. Opens the tab
 * only after the browser has gone back. Otherwise, the tab would replace an earlier page in the browser's history, and Back would
 * skip that page.
 */
export function openTab(tab: Href, count?: number) {
  leaveForTab(() => closePagesAndOpen(tab, count), count);
}

function closePagesAndOpen(tab: Href, count?: number) {
  if (router.canDismiss()) {
    afterNavigation(() => router.push(tab));
    if (count) router.dismiss(count);
    else router.dismissAll();
  } else {
    router.dismissTo(tab);
  }
}
