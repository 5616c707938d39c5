import { router, type Href } from 'expo-router';

/**
 * Opens a tab from a screen that stands above the tabs, and closes that screen. In one step the tab would take the place
 * of the one below it in the browser's history, and "back" would skip that one or leave the app.
 */
export function openTab(tab: Href) {
  if (router.canDismiss()) {
    window.addEventListener('popstate', () => router.push(tab), { once: true });
    router.dismissAll();
  } else {
    router.dismissTo(tab);
  }
}
