import { usePathname, useSegments } from 'expo-router';
import { findAdminSection, type AdminNavItem } from '@/shell/admin/adminSections';

/** Which section the current screen belongs to, and whether it is inside the tabs. */
export function useAdminPlace(): { isInTabs: boolean; section: AdminNavItem | undefined } {
  const segments: string[] = useSegments();
  const path = usePathname();
  return { isInTabs: segments.includes('(tabs)'), section: findAdminSection(path) };
}
