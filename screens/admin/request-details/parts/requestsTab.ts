import { openTab } from '@/shell/openTab';

export const REQUESTS_TAB = '/(admin)/(tabs)/requests';

/** Replaces the workspace, so that Back doesn't return to it. */
export function openRequestsTab() {
  openTab(REQUESTS_TAB);
}
