import { openTab } from '@/shell/openTab';

export const REQUESTS_TAB = '/(admin)/(tabs)/requests';

/** Takes the place of the workspace: Back doesn't lead to it again. */
export function openRequestsTab() {
  openTab(REQUESTS_TAB);
}
