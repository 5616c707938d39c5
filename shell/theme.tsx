import { createContext, use } from 'react';
import { darkPalette, type ThemePalette } from '@/shell/palettes';

export type ThemeMode = 'dark' | 'light' | 'system';

export interface AppTheme {
  mode: ThemeMode;
  colorScheme: 'dark' | 'light';
  isDark: boolean;
  colors: ThemePalette;
  setThemeMode: (mode: ThemeMode) => Promise<void>;
  toggleDarkMode: (isDark: boolean) => Promise<void>;
}

const ThemeContext = createContext<AppTheme>({
  mode: 'dark',
  colorScheme: 'dark',
  isDark: true,
  colors: darkPalette,
  setThemeMode: () => Promise.resolve(),
  toggleDarkMode: () => Promise.resolve(),
});

export function useAppTheme(): AppTheme {
  return use(ThemeContext);
}
