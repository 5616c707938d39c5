/** What the backend holds for one client until he has done his part, in bytes or letters. */
export interface Share {
  readonly size: number;
  add: (size: number) => void;
  end: () => void;
}

export type Allowance = (giveUp: () => void) => Share;

/**
 * Bounds what all clients together make the backend hold. Beyond the limit the one who takes up most is given up: he can
 * come again, and everybody else goes on.
 */
export function createAllowance(limit: number): Allowance {
  const shares = new Map<Share, () => void>();
  let total = 0;

  return (giveUp) => {
    let size = 0;
    const share: Share = {
      get size() {
        return size;
      },
      add(more) {
        if (!shares.has(share)) return;
        size += more;
        total += more;
        if (total <= limit) return;
        const [largest, giveUpLargest] = [...shares].reduce((a, b) => (b[0].size > a[0].size ? b : a));
        largest.end();
        giveUpLargest();
      },
      end() {
        if (shares.delete(share)) total -= size;
      },
    };
    shares.set(share, giveUp);
    return share;
  };
}

/** For requests that haven't arrived in full, and answers and news that haven't been read. */
export const clientMemory = createAllowance(512 * 1024 * 1024);
