import { normalizeText } from '@/values/text';

export type ClientAccessTier = 'full_access' | 'restricted_access';

/**
 * Reads the tier of a user or an e-mail recipient. Unlike `normalizeCompanyAccessTier`, treats a missing tier as full access,
 * because older records have no tier.
 */
export function readClientAccessTier(stored: unknown): ClientAccessTier {
  return stored === 'restricted_access' ? 'restricted_access' : 'full_access';
}

/**
 * Reads the tier of an invite, or of a member whose access an administrator manages. Unlike `readClientAccessTier`, treats a
 * missing tier as restricted access, because full access must be granted explicitly.
 */
export function normalizeCompanyAccessTier(value: unknown): ClientAccessTier {
  return normalizeText(value) === 'full_access' ? 'full_access' : 'restricted_access';
}

export const COMPANY_ACCESS_TIER_OPTIONS: readonly {
  value: ClientAccessTier;
  label: string;
  helper: string;
}[] = [
  {
    value: 'restricted_access',
    label: 'Service updates',
    helper: 'Operational updates, schedules, reports, and service communication.',
  },
  {
    value: 'full_access',
    label: 'All updates',
    helper: 'Includes service updates, documents, quotes, and approvals.',
  },
];

export function formatCompanyAccessTierLabel(value: unknown): string {
  return normalizeCompanyAccessTier(value) === 'full_access' ? 'All updates' : 'Service updates';
}
