import type { ClientAccessTier } from '@/company/access/accessTiers';
import { normalizeText } from '@/values/text';

export const NOTIFICATION_RECIPIENT_CATEGORY_OPTIONS = [
  { value: 'general', label: 'General', description: 'Broad company updates and account notices.' },
  { value: 'commercial', label: 'Commercial', description: 'Quote and financial workflow updates.' },
  { value: 'operational', label: 'Operational', description: 'Project, work phase, and activity updates.' },
  { value: 'reports', label: 'Reports', description: 'Reports, certificates, and uploaded deliverables.' },
  { value: 'concerns', label: 'Issues', description: 'Issue updates and response requests.' },
  { value: 'completions', label: 'Completions', description: 'Project completion and closeout files.' },
] as const;

export type NotificationRecipientCategory = (typeof NOTIFICATION_RECIPIENT_CATEGORY_OPTIONS)[number]['value'];

/** Returns the valid categories in `values`, without duplicates. Leaves out "commercial" for members with restricted access. */
export function readRecipientCategories(
  values: unknown,
  tier: ClientAccessTier = 'full_access',
): NotificationRecipientCategory[] {
  if (!Array.isArray(values)) return [];
  const chosen = new Set(values.map(normalizeText));
  return [...chosen].filter(
    (value): value is NotificationRecipientCategory =>
      NOTIFICATION_RECIPIENT_CATEGORY_OPTIONS.some((option) => option.value === value) &&
      (value !== 'commercial' || tier === 'full_access'),
  );
}

/** Returns the category itself if it is unknown. */
export function formatCategoryLabel(category: string): string {
  return NOTIFICATION_RECIPIENT_CATEGORY_OPTIONS.find(({ value }) => value === category)?.label ?? category;
}

export function defaultRecipientCategories(tier: ClientAccessTier): NotificationRecipientCategory[] {
  return readRecipientCategories(
    NOTIFICATION_RECIPIENT_CATEGORY_OPTIONS.map(({ value }) => value),
    tier,
  );
}
