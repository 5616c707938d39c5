export type CounterFormat = 'number' | 'percent' | 'currency' | 'compact';

export function formatCounterValue(value: number, format: CounterFormat, currency = 'NGN'): string {
  const shown = Number.isFinite(value) ? value : 0;
  // A rounded -0.4 is "-0".
  const whole = Math.round(shown) || 0;
  switch (format) {
    case 'percent':
      return `${whole}%`;
    case 'currency':
      return `${currency} ${whole.toLocaleString()}`;
    case 'compact':
      return shown.toLocaleString(undefined, {
        notation: 'compact',
        maximumFractionDigits: shown >= 1000 ? 1 : 0,
      });
    default:
      return whole.toLocaleString();
  }
}
