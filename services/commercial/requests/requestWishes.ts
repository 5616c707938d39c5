import { buildRequestTypeWriteFields } from '@/services/commercial/requests/requestTypes';
import { formatShortDate } from '@/values/dateLabels';

/** What a client says about the service that he asks for, as he typed it. */
export interface RequestWishes {
  /** A service of the catalogue, also when he asks for one that isn't in it. */
  selectedRequestType: string;
  requestTypeWasCustom: boolean;
  customRequestType: string;
  customRequestDescription: string;
  title: string;
  description: string;
  /** Days, at noon. */
  startDate: Date | null;
  endDate: Date | null;
}

/** The fields in which a request stores them, when it is new and when it is changed. */
export function buildRequestWishFields(wishes: RequestWishes) {
  const { startDate, endDate } = wishes;
  return {
    ...buildRequestTypeWriteFields(wishes),
    title: wishes.title.trim(),
    description: wishes.description.trim(),
    startDate,
    endDate,
    preferredStartDateLabel: formatShortDate(startDate),
    preferredEndDateLabel: formatShortDate(endDate),
  };
}
