import { toDate } from '@/values/storedTimes';
import { normalizeText, normalizeWord } from '@/values/text';

/**
 * A record said once: for each field, how its stored value is read. The record's type follows from the readers, and
 * after `readRecordShape` every field is there.
 */
export type RecordShape = Record<string, (value: unknown) => unknown>;

export type RecordOf<Shape extends RecordShape> = { [Field in keyof Shape]: ReturnType<Shape[Field]> };

/** A record as its rules take it: read or as stored, whole or in part. */
export type Loosely<Stored> = { [Field in keyof Stored]?: unknown };

export function readRecordShape<Shape extends RecordShape>(shape: Shape, stored: object): RecordOf<Shape> {
  const values = stored as Record<string, unknown>;
  const record: Record<string, unknown> = {};
  for (const field in shape) record[field] = shape[field]!(values[field]);
  return record as RecordOf<Shape>;
}

/** Only what is stored as true: a text such as "true" isn't. */
export function readFlag(value: unknown): boolean {
  return value === true;
}

/** The same, but the text "true" counts as well. */
export function toBoolean(value: unknown): boolean {
  return normalizeWord(value) === 'true';
}

export function readNumber(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}

/** The same, but a text such as "12" counts as well. */
export function toNumber(value: unknown): number | null {
  const text = normalizeText(value);
  const number = Number(text);
  return text && Number.isFinite(number) ? number : null;
}

export function readTime(value: unknown): Date | null {
  return toDate(value);
}

/** Texts trimmed, without empty ones. */
export function readTexts(value: unknown): string[] {
  return Array.isArray(value) ? value.map(normalizeText).filter(Boolean) : [];
}

/** The same without repeats: the first one keeps its place. */
export function readDistinctTexts(value: unknown): string[] {
  return [...new Set(readTexts(value))];
}

export function readOneOf<Choice extends string>(choices: readonly Choice[]) {
  return (value: unknown): Choice | null => choices.find((choice) => choice === normalizeWord(value)) ?? null;
}

/** The entries of a list that only grows, in the order in which they were added. */
export function readEntries<Shape extends RecordShape>(shape: Shape) {
  return (value: unknown): RecordOf<Shape>[] =>
    readStoredEntries(value).map((entry) => readRecordShape(shape, entry));
}

/** The same just as they are stored, to be written back or taken off the list. */
export function readStoredEntries(value: unknown): object[] {
  return Array.isArray(value) ? value.filter(isObject) : [];
}

/** A map inside a record, or null where there is none. */
export function readMap<Stored>(read: (stored: object) => Stored) {
  return (value: unknown): Stored | null => (isObject(value) ? read(value) : null);
}

/** The fields of a map; none of anything else. */
export function readFields(value: unknown): Record<string, unknown> {
  return isObject(value) ? (value as Record<string, unknown>) : {};
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}
