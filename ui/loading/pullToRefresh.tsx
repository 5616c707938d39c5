import { RefreshControl } from 'react-native';
import type { ThemePalette } from '@/ui/theme/palettes';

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

/** The button is only for platforms without pull to refresh. */
export function RefreshButton(_props: Refresh) {
  return null;
}
