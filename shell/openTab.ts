import { router, type Href } from 'expo-router';
import { leaveForTab } from '@/ui/forms/unsavedEntries';

/** Opens a tab from a screen above the tabs, and closes all such screens, unless the user stays for his entries. */
export function openTab(tab: Href) {
  leaveForTab(() => router.dismissTo(tab));
}
