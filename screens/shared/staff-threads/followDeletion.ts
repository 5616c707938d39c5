import type { Loaded } from '@/ui/loading/useLoad';

/** Thrown by the load of a thread that doesn't exist, so that a page which already shows it keeps it. */
export class ThreadGoneError extends Error {}

type Shown<Thread> = Omit<Loaded<Thread>, 'change'>;

/** A thread that was deleted while it was open is no failed load: the page goes on showing it, and says so. */
export function followDeletion<Thread>(load: Shown<Thread>): {
  load: Shown<Thread | null>;
  isDeleted: boolean;
} {
  if (!(load.error instanceof ThreadGoneError)) return { load, isDeleted: false };
  const { data = null } = load;
  return { load: { ...load, data, error: null, fresh: true }, isDeleted: data !== null };
}
