import { usePathname, useSegments } from 'expo-router';
import { findAdminSection, type AdminNavItem } from '@/shell/admin/adminSections';

/** Returns the section of the current page, and whether the page is inside the tabs. */
export function useAdminLocation(): { isInTabs: boolean; section: AdminNavItem | undefined } {
  const segments: string[] = useSegments();
  const path = usePathname();
  return { isInTabs: segments.includes('(tabs)'), section: findAdminSection(path) };
}
