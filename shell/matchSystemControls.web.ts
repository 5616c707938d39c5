import type { ThemeMode } from '@/shell/theme';

/** Scroll bars, date fields and filled-in inputs of the browser take the app's appearance. */
export function matchSystemControls(_mode: ThemeMode, colorScheme: 'dark' | 'light') {
  document.body.style.colorScheme = colorScheme;
}
