export interface Limit {
  /** Counts one more try; false when there were too many within the window. */
  take(key: string): boolean;
  clear(key: string): void;
}

export function createLimit(tries: number, windowMs: number): Limit {
  const counts = new Map<string, { tries: number; endsAt: number }>();

  return {
    take(key) {
      const now = Date.now();
      const known = counts.get(key);
      if (known && known.endsAt > now) {
        known.tries += 1;
        return known.tries <= tries;
      }
      if (counts.size >= 10_000) {
        for (const [old, { endsAt }] of counts) if (endsAt <= now) counts.delete(old);
      }
      counts.set(key, { tries: 1, endsAt: now + windowMs });
      return true;
    },
    clear(key) {
      counts.delete(key);
    },
  };
}
