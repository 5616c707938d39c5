import type { Href } from 'expo-router';
import { normalizeUserRole } from '@/session/access/userRole';
import type { AppUserProfile, UserRole } from '@/session/types';

const HOME_ROUTES = {
  admin: '/(admin)/(tabs)/dashboard',
  staff: '/(staff)/dashboard',
  client: '/(client)/(tabs)/home',
} satisfies Record<UserRole, Href>;

function getHomeRouteForRole(role: unknown): Href | null {
  const known = normalizeUserRole(role);
  return known && HOME_ROUTES[known];
}

export function getHomeRouteForAppUser(appUser: AppUserProfile | null): Href | null {
  return getHomeRouteForRole(appUser?.role);
}

export function isRoleAllowedForGroup(group: UserRole, appUser: AppUserProfile | null): boolean {
  return normalizeUserRole(appUser?.role) === group;
}
