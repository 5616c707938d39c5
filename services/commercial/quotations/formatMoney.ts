import { normalizeText } from '@/values/text';

/** The amount of a quotation, in full units and as the device's language writes it. */
export function formatMoney(amount: unknown, currencyCode?: unknown): string {
  if (amount === null || amount === undefined || amount === '') return 'Quotation not available';
  const code = normalizeText(currencyCode);
  const value = typeof amount === 'number' ? amount : Number(normalizeText(amount).replaceAll(',', ''));
  if (Number.isNaN(value)) return `${code} ${normalizeText(amount)}`.trim();
  try {
    return value.toLocaleString(undefined, {
      style: 'currency',
      currency: code || 'NGN',
      minimumFractionDigits: 0,
      maximumFractionDigits: 0,
    });
  } catch {
    return `${code} ${value}`.trim();
  }
}
