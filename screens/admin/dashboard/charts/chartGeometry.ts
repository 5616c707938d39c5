import type { ChartBucket } from '@/screens/admin/dashboard/data/dashboardItems';
import { toPercent } from '@/values/counts';

export interface ChartPoint {
  x: number;
  y: number;
}

/** Where a line chart draws, in points from its top left corner. */
export interface Plot {
  left: number;
  right: number;
  top: number;
  baseline: number;
  /** The value at the top: at least 1. */
  greatest: number;
}

export function placeValues(values: readonly number[], plot: Plot): ChartPoint[] {
  const step = (plot.right - plot.left) / Math.max(values.length - 1, 1);
  return values.map((value, place) => ({ x: plot.left + place * step, y: heightOf(value, plot) }));
}

/** The four lines of the grid, from the top. */
export function buildAxis(plot: Plot) {
  return [1, 0.66, 0.33, 0].map((share) => ({
    share,
    y: heightOf(share * plot.greatest, plot),
    label: formatAxisValue(share * plot.greatest),
  }));
}

function heightOf(value: number, { top, baseline, greatest }: Plot): number {
  return baseline - (value / greatest) * (baseline - top);
}

function formatAxisValue(value: number): string {
  return value >= 1000 ? `${Math.round(value / 1000)}K` : String(Math.round(value));
}

/** The curve leaves and enters every point level, so it never swings below the baseline. */
export function buildSmoothLinePath(points: readonly ChartPoint[]): string {
  const segments = points.map(({ x, y }, place) => {
    const before = points[place - 1];
    if (!before) return `M ${x} ${y}`;
    const middle = before.x + (x - before.x) / 2;
    return `C ${middle} ${before.y}, ${middle} ${y}, ${x} ${y}`;
  });
  return segments.join(' ');
}

export function buildAreaPath(points: readonly ChartPoint[], { left, right, baseline }: Plot): string {
  return `${buildSmoothLinePath(points)} L ${right} ${baseline} L ${left} ${baseline} Z`;
}

export function sumOf(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0);
}

/** Each bucket with its rounded share of the total. */
export function withPercentages(data: readonly ChartBucket[]) {
  const total = sumOf(data.map(({ value }) => value));
  return { total, buckets: data.map((bucket) => ({ ...bucket, percent: toPercent(bucket.value, total) })) };
}

/** The item with the greatest value; of equal ones the first. */
export function findLeader<Item extends { value: number }>(items: readonly Item[]): Item | undefined {
  const greatest = Math.max(...items.map(({ value }) => value));
  return items.find(({ value }) => value === greatest);
}
