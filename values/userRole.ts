export type UserRole = 'admin' | 'client' | 'staff';

/** Records may have any text as a role; only these three open anything. */
export function normalizeUserRole(value: unknown): UserRole | null {
  return value === 'admin' || value === 'staff' || value === 'client' ? value : null;
}
