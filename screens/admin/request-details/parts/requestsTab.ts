import { openTab } from '@/shell/openTab';

export const REQUESTS_TAB = '/(admin)/(tabs)/requests';

/** Closes the current page and opens the list of requests. "Back" then doesn't return to the closed page. */
export function openRequestsTab() {
  openTab(REQUESTS_TAB);
}
