import { Appearance } from 'react-native';
import type { ThemeMode } from '@/ui/theme/theme';

/** Applies the app's light or dark theme to native alerts, date pickers and menus. */
export function matchSystemControls(mode: ThemeMode, _colorScheme: 'dark' | 'light') {
  Appearance.setColorScheme(mode === 'system' ? 'unspecified' : mode);
}
