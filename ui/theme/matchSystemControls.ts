import { Appearance } from 'react-native';
import type { ThemeMode } from '@/ui/theme/theme';

/** Gives the platform's own alerts, date pickers and menus the app's appearance. */
export function matchSystemControls(mode: ThemeMode, _colorScheme: 'dark' | 'light') {
  Appearance.setColorScheme(mode === 'system' ? 'unspecified' : mode);
}
