import { router, type Href } from 'expo-router';
import { leaveForTab } from '@/ui/forms/unsavedEntries';

/**
 * Opens a tab from a screen above the tabs, and closes that screen. Done in one step, the tab would replace the entry
 * below it in the browser's history, and "back" would skip a page or leave the app.
 */
export function openTab(tab: Href) {
  leaveForTab(() => closeUpTo(tab));
}

function closeUpTo(tab: Href) {
  if (router.canDismiss()) {
    window.addEventListener('popstate', () => router.push(tab), { once: true });
    router.dismissAll();
  } else {
    router.dismissTo(tab);
  }
}
