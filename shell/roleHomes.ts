import type { Href } from 'expo-router';
import type { AppUserProfile, UserRole } from '@/session/types';

const HOME_ROUTES = {
  admin: '/(admin)/(tabs)/dashboard',
  staff: '/(staff)/dashboard',
  client: '/(client)/(tabs)/home',
} satisfies Record<UserRole, Href>;

/** Records may hold any word as a role; only these three open anything. */
export function normalizeUserRole(value: unknown): UserRole | null {
  return value === 'admin' || value === 'staff' || value === 'client' ? value : null;
}

export function getHomeRouteForRole(role: unknown): Href | null {
  const known = normalizeUserRole(role);
  return known && HOME_ROUTES[known];
}

export function getHomeRouteForAppUser(appUser: AppUserProfile | null): Href | null {
  return getHomeRouteForRole(appUser?.role);
}

export function isRoleAllowedForGroup(group: UserRole, appUser: AppUserProfile | null): boolean {
  return normalizeUserRole(appUser?.role) === group;
}
