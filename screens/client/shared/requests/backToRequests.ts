import { openTab } from '@/shell/openTab';

/** Takes the place of whatever was opened above the tabs: a second list would go on loading below. */
export function backToRequests() {
  openTab('/(client)/(tabs)/requests');
}
