import { RefreshControl } from 'react-native';
import type { ThemePalette } from '@/shell/palettes';

export interface Refresh {
  onRefresh: () => unknown;
  refreshing: boolean;
}

/** The `refreshControl` of a scroll view. */
export function pullToRefresh({ onRefresh, refreshing }: Refresh, colors: ThemePalette) {
  return (
    <RefreshControl
      refreshing={refreshing}
      onRefresh={onRefresh}
      tintColor={colors.brand}
      colors={[colors.brand]}
      progressBackgroundColor={colors.card}
    />
  );
}

/** Only where nothing can be pulled. */
export function RefreshButton(_props: Refresh) {
  return null;
}
