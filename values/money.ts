import { normalizeText } from '@/values/text';

/** "NGN 1,950,000.50", with the decimals as they were written; empty without an amount. */
export function formatGroupedMoney(amount: unknown, currency: unknown): string {
  const digits = normalizeText(amount).replaceAll(',', '').trim();
  return digits && `${normalizeText(currency) || 'NGN'} ${groupThousands(digits)}`;
}

/** Puts commas between the thousands; the decimals stay as they are. */
export function groupThousands(digits: string): string {
  const [whole = '', ...cents] = digits.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...cents].join('.');
}
