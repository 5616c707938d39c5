import { normalizeDay } from '@/values/calendarDays';

/** Returns the same string for dates on the same day, whatever format they are stored in. */
export const normalizeDateForQuotationComparison = normalizeDay;
