import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { buildRequestTypeWriteFields } from '@/services/commercial/requests/requestTypes';
import { formatShortDate } from '@/values/dateLabels';
import { readFields } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { firstText, normalizeText } from '@/values/text';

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

/** As a request stores them. */
export type WishFields = ReturnType<typeof buildRequestWishFields>;

/** What belongs together is changed together. */
const PARTS: [name: string, ...fields: (keyof WishFields)[]][] = [
  [
    'The service',
    'projectType',
    'requestType',
    'requestTypeWasCustom',
    'customRequestType',
    'customRequestDescription',
  ],
  ['The title', 'title'],
  ['The description', 'description'],
  ['The start date', 'preferredStartDateLabel', 'startDate'],
  ['The end date', 'preferredEndDateLabel', 'endDate'],
];

/** Whether two requests say the same in these fields. A day is told by its label, since its time has many forms. */
export function saysSame(
  one: ProjectRequestLike,
  other: ProjectRequestLike,
  fields: readonly string[],
): boolean {
  const [texts, otherTexts] = [one, other].map((request) => readFields(request));
  return fields.every(
    (field) =>
      field === 'startDate' ||
      field === 'endDate' ||
      (texts![field] ?? null) === (otherTexts![field] ?? null),
  );
}

/** A stored request as its form begins with it, in whatever form an older one has it. */
export function readWishes(request: ProjectRequestLike): RequestWishes {
  return {
    selectedRequestType: firstText(request.projectType, 'General Service'),
    requestTypeWasCustom: Boolean(request.requestTypeWasCustom),
    customRequestType: normalizeText(request.customRequestType),
    customRequestDescription: normalizeText(request.customRequestDescription),
    title: firstText(request.title, 'Untitled Request'),
    description: normalizeText(request.description),
    startDate: readClientDate(request.startDate),
    endDate: readClientDate(request.endDate),
  };
}

export type ChangedWish = ReturnType<typeof findChangedWishes>[number];

/** The parts of `wishes` that aren't what `begun` says, each with its text and its fields as they are to be stored. */
export function findChangedWishes(wishes: RequestWishes, begun: RequestWishes) {
  const [after, before] = [buildRequestWishFields(wishes), buildRequestWishFields(begun)];
  return PARTS.filter(([, ...fields]) => !saysSame(after, before, fields)).map(([name, ...fields]) => ({
    name,
    text: normalizeText(after[fields[0]!]),
    fields: Object.fromEntries(fields.map((field) => [field, after[field]])) as Partial<WishFields>,
  }));
}
