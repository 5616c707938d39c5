import { IconButton } from '@/ui/IconButton';
import type { Refresh } from '@/ui/loading/pullToRefresh';

/** Browsers show the `RefreshButton` instead. */
export function pullToRefresh() {
  return undefined;
}

export function RefreshButton({ onRefresh, refreshing }: Refresh) {
  return (
    <IconButton
      framed
      icon="refresh-cw"
      label="Refresh"
      running={refreshing}
      onPress={() => void onRefresh()}
    />
  );
}
