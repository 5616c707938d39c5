import { usePathname, useSegments } from 'expo-router';
import { findAdminSection, type AdminNavItem } from '@/shell/admin/adminSections';

/** Where in the admin console the shown screen stands. */
export function useAdminPlace(): { isInTabs: boolean; section: AdminNavItem | undefined } {
  const segments: string[] = useSegments();
  const path = usePathname();
  return { isInTabs: segments.includes('(tabs)'), section: findAdminSection(path) };
}
