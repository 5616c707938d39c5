import { readMoment, toLocalDay } from '@/services/storedTimes';
import { normalizeText } from '@/session/text';

/**
 * The calendar day of any stored or typed date, as YYYY-MM-DD. A text that begins with a day keeps that day whatever
 * the time zone; a moment gives its day on this device. Empty for nothing, the text in lower case for what is no date.
 */
export function normalizeDateForQuotationComparison(value: unknown): string {
  const text = normalizeText(value).replace(/\s+/g, ' ');
  const writtenDay = /^(\d{4}-\d{2}-\d{2})(?:$|[T ])/.exec(text)?.[1];
  if (!text || writtenDay) return writtenDay ?? '';
  const date = readMoment(value, (written) => new Date(written));
  return date ? toLocalDay(date) : text.toLowerCase();
}
