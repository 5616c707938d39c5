import { router, type Href } from 'expo-router';
import { leaveForTab } from '@/ui/forms/unsavedEntries';
import { afterStep } from '@/ui/navigation/browserHistory';

/**
 * Opens a tab from a page above the tabs. Closes all pages above the first one in the stack, or only the topmost `count`. This
 * takes two steps through the browser's history: in a single step, the tab would replace the entry below it, and Back would skip a
 * page or leave the app.
 */
export function openTab(tab: Href, count?: number) {
  leaveForTab(() => closePagesAndOpen(tab, count), count);
}

function closePagesAndOpen(tab: Href, count?: number) {
  if (router.canDismiss()) {
    afterStep(() => router.push(tab));
    if (count) router.dismiss(count);
    else router.dismissAll();
  } else {
    router.dismissTo(tab);
  }
}
