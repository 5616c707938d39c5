import { normalizeText } from '@/values/text';

/** "NGN 1,950,000.50", the digits behind the point as they were written; empty without an amount. */
export function formatGroupedMoney(amount: unknown, currency: unknown): string {
  const digits = normalizeText(amount).replaceAll(',', '').trim();
  return digits && `${normalizeText(currency) || 'NGN'} ${groupThousands(digits)}`;
}

/** Commas between the thousands; what follows the point stays as it is. */
export function groupThousands(digits: string): string {
  const [whole = '', ...cents] = digits.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...cents].join('.');
}
