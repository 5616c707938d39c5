import type { Href } from 'expo-router';
import type { AppUserProfile } from '@/company/profileRecord';
import type { UserRole } from '@/values/userRole';

const HOME_ROUTES = {
  admin: '/(admin)/(tabs)/dashboard',
  staff: '/(staff)/(tabs)/dashboard',
  client: '/(client)/(tabs)/home',
} satisfies Record<UserRole, Href>;

export function getHomeRouteForAppUser(appUser: AppUserProfile | null): Href | null {
  return appUser?.role ? HOME_ROUTES[appUser.role] : null;
}

export function isRoleAllowedForGroup(group: UserRole, appUser: AppUserProfile | null): boolean {
  return appUser?.role === group;
}
