import type { AdminTier, UserRole } from '@/session/types';

/** Records may have any text as a role; only these three open anything. */
export function normalizeUserRole(value: unknown): UserRole | null {
  return value === 'admin' || value === 'staff' || value === 'client' ? value : null;
}

export function readAdminTier(value: unknown): AdminTier {
  return value === 'super_admin' ? 'super_admin' : 'standard';
}
