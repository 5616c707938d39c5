import { openTab } from '@/shell/openTab';

/** Opens the list of requests. Also closes the pages above the tabs, so that no second copy of the list stays open. */
export function openRequestsTab() {
  openTab('/(client)/(tabs)/requests');
}
