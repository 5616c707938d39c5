import { type Fields, Timestamp } from '@/backend/records';
import { toUtcDay } from '@/values/storedTimes';

type Records = Record<string, Fields>;

/** Stores a file and gives its download address. */
export type StoreFile = (path: string, content: Uint8Array, contentType: string) => Promise<string>;

/** Where the app puts a file that is uploaded at that time. */
export function toStoragePath({ folder, time, fileName }: { folder: string; time: Date; fileName: string }) {
  return `${folder}/${time.getTime()}-${fileName.replaceAll(' ', '_')}`;
}

/** The records of one subject: path and fields. `now` lets them lie around the day on which they are written. */
export type DemoSubject = (now: Date, storeFile: StoreFile) => Records | Promise<Records>;

/** A time of day in Lagos, so many days from now; negative for the past. */
export function dayAt(now: Date, days: number, time = '09:00'): Timestamp {
  const day = toUtcDay(new Date(now.getTime() + days * 24 * 60 * 60_000));
  return Timestamp.fromDate(new Date(`${day}T${time}:00+01:00`));
}
