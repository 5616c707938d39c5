import { useAppTheme } from '@/ui/theme/theme';

/** Whether the window is as narrow as a phone in portrait mode. */
export function useIsPhone(): boolean {
  return useAppTheme().isPhone;
}
