import type { ThemeMode } from '@/ui/theme/theme';

/** Gives the browser's scroll bars, date fields and filled-in inputs the app's appearance. */
export function matchSystemControls(_mode: ThemeMode, colorScheme: 'dark' | 'light') {
  document.body.style.colorScheme = colorScheme;
}
