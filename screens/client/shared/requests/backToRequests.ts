import { openTab } from '@/shell/openTab';

/** Closes whatever was opened above the tabs. Otherwise a second list would go on loading underneath. */
export function backToRequests() {
  openTab('/(client)/(tabs)/requests');
}
