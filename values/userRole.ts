export type UserRole = 'admin' | 'client' | 'staff';

/** Records may contain any string as a role, but only these three give access to anything. */
export function normalizeUserRole(value: unknown): UserRole | null {
  return value === 'admin' || value === 'staff' || value === 'client' ? value : null;
}
