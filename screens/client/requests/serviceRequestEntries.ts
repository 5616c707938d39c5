import {
  EMPTY_REQUEST,
  findRequestErrors,
  type RequestEntries,
} from '@/screens/client/shared/request-form/requestEntries';
import {
  NO_TIMING,
  type RecurrenceEndMode,
  type RecurrenceFrequency,
} from '@/services/commercial/renewals/recurrenceOptions';
import type { PreviousWorkSelection } from '@/services/commercial/requests/newRequest';
import type { EntryErrors } from '@/ui/forms/useEntries';

/** When and for how long a service repeats. Options that don't apply are empty. */
export interface RecurrenceEntries {
  recurrenceEnabled: boolean;
  recurrenceFrequency: RecurrenceFrequency | '';
  recurrenceStartDate: Date | null;
  recurrenceEndMode: RecurrenceEndMode;
  recurrenceEndDate: Date | null;
  recurrenceCycleCount: string;
  recurrenceDayOfWeek: string;
  recurrenceDayOfMonth: string;
  recurrenceQuarterTiming: string;
  recurrenceBiannualTiming: string;
  recurrenceYearMonth: string;
  recurrenceCustomNote: string;
  recurrenceClientNote: string;
}

/** The entries of the form for a new request. */
export interface ServiceRequestEntries extends RequestEntries, RecurrenceEntries {
  previousWork: PreviousWorkSelection | null;
}

export const NO_RECURRENCE: RecurrenceEntries = {
  recurrenceEnabled: false,
  recurrenceFrequency: '',
  recurrenceStartDate: null,
  recurrenceEndMode: 'none',
  recurrenceEndDate: null,
  recurrenceCycleCount: '',
  ...NO_TIMING,
  recurrenceClientNote: '',
};

export const EMPTY_SERVICE_REQUEST: ServiceRequestEntries = {
  ...EMPTY_REQUEST,
  ...NO_RECURRENCE,
  previousWork: null,
};

export function findServiceRequestErrors(entries: ServiceRequestEntries): EntryErrors<ServiceRequestEntries> {
  const errors: EntryErrors<ServiceRequestEntries> = findRequestErrors(entries);
  if (!entries.recurrenceEnabled) return errors;
  if (!entries.recurrenceFrequency) errors.recurrenceFrequency = 'Choose a recurrence frequency.';
  if (!entries.recurrenceStartDate) {
    errors.recurrenceStartDate = 'Choose a preferred recurrence start date.';
  }
  if (entries.recurrenceEndMode === 'date' && !entries.recurrenceEndDate) {
    errors.recurrenceEndDate = 'Choose a recurrence end date.';
  }
  const cycles = Number(entries.recurrenceCycleCount);
  if (entries.recurrenceEndMode === 'cycles' && !(cycles > 0 && Number.isFinite(cycles))) {
    errors.recurrenceCycleCount = 'Enter a number of renewals greater than 0.';
  }
  return errors;
}
