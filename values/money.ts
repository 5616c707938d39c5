import { normalizeText } from '@/values/text';

/** "NGN 1,950,000.50", the digits behind the point as they were written; empty without an amount. */
export function formatGroupedMoney(amount: unknown, currency: unknown): string {
  const [whole = '', ...cents] = normalizeText(amount).replaceAll(',', '').trim().split('.');
  if (!whole && cents.length === 0) return '';
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',');
  return `${normalizeText(currency) || 'NGN'} ${[grouped, ...cents].join('.')}`;
}
