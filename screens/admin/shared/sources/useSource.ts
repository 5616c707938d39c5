import type { QueryKey } from '@tanstack/react-query';
import type { Query } from 'firebase/firestore';
import { followRecords } from '@/records/followedRecords';
import { useLoad, type Loaded } from '@/ui/loading/useLoad';

/** One of the several reads that a page is made of. Each fails by itself, and keeps what it gave last. */
export interface Source<Data = unknown> extends Loaded<Data> {
  /** As it is named in a sentence: "the teams". */
  name: string;
}

/** The part of a source that the lines about it need. */
export type SourceState = Pick<Source, 'name' | 'data' | 'error' | 'refreshing' | 'reload'>;

export interface SourceOptions<Data> {
  name: string;
  /** Stands before a failure in the log. */
  logAs: string;
  /** What it holds for somebody who may not read it. That is no failure, and nothing is read. */
  withheld?: Data | false;
  /** False while other reads go first. */
  enabled?: boolean;
  /** The whole collections that it reads. Following them doesn't reload the source, but makes its reloads quick. */
  collections?: () => Query[];
}

export function useSource<Data>(
  key: QueryKey,
  read: () => Promise<Data>,
  { name, logAs, withheld, enabled = true, collections }: SourceOptions<Data>,
): Source<Data> {
  const isAllowed = withheld === undefined || withheld === false;
  // The right is part of the key, so that what is withdrawn goes at once.
  const load = useLoad([...key, isAllowed], () => logFailure(read(), logAs), {
    enabled: enabled && isAllowed,
    live: collections && (() => collections().map((collection) => followRecords(collection))),
    reloadOnFocus: true,
  });
  return { ...load, name, data: isAllowed ? load.data : withheld };
}

/** Whether its first read has ended, well or not. */
export function isSettled({ data, error }: SourceState): boolean {
  return data !== undefined || error !== null;
}

/** The moment at which the latest of these was read; `otherwise` as long as none has been. */
export function getLastReading(sources: readonly Pick<Source, 'asOf'>[], otherwise: Date): Date {
  return new Date(Math.max(...sources.map(({ asOf }) => Number(asOf))) || otherwise);
}

export async function reloadAll(sources: readonly SourceState[]): Promise<void> {
  await Promise.all(sources.map((source) => source.reload()));
}

function logFailure<Data>(answer: Promise<Data>, logAs: string): Promise<Data> {
  return answer.catch((error: unknown) => {
    console.warn(logAs, error);
    throw error;
  });
}
