import { toWrittenDay } from '@/values/calendarDays';

/** The dates of two quotations are the same when they name the same day, however each was stored. */
export const normalizeDateForQuotationComparison = toWrittenDay;
