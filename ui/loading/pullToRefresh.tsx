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

/** Only browsers need this button, because iOS and Android have pull-to-refresh. */
export function RefreshButton(_props: Refresh) {
  return null;
}
