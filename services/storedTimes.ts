import { normalizeText } from '@/session/text';

/**
 * The moment of a stored time, null when it can't be read. Each caller says how he reads a text: the day of a renewal
 * is a local one, a due date begins at midnight UTC.
 */
export function readMoment(value: unknown, readText: (text: string) => Date | null): Date | null {
  if (!value) return null;
  const date = typeof value === 'object' ? convert(value) : readWritten(value, readText);
  return date && !Number.isNaN(date.getTime()) ? date : null;
}

function readWritten(value: unknown, readText: (text: string) => Date | null): Date | null {
  const text = normalizeText(value);
  return text ? readText(text) : null;
}

function convert(value: object): Date | null {
  if (value instanceof Date) return value;
  try {
    if ('toDate' in value && typeof value.toDate === 'function') return value.toDate() as Date;
    if ('toMillis' in value && typeof value.toMillis === 'function')
      return new Date(Number(value.toMillis()));
  } catch {
    return null;
  }
  return 'seconds' in value && typeof value.seconds === 'number' ? new Date(value.seconds * 1000) : null;
}
