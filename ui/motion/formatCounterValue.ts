export type CounterFormat = 'number' | 'percent' | 'currency' | 'compact';

// A counter formats sixty times a second, and creating a format takes a hundred times as long as using it.
const WHOLE = new Intl.NumberFormat();
const [SHORT, SHORTENED] = [0, 1].map(
  (maximumFractionDigits) => new Intl.NumberFormat(undefined, { notation: 'compact', maximumFractionDigits }),
) as [Intl.NumberFormat, Intl.NumberFormat];

export function formatCounterValue(value: number, format: CounterFormat, currency = 'NGN'): string {
  const shown = Number.isFinite(value) ? value : 0;
  // A rounded -0.4 is "-0".
  const whole = Math.round(shown) || 0;
  switch (format) {
    case 'percent':
      return `${whole}%`;
    case 'currency':
      return `${currency} ${WHOLE.format(whole)}`;
    case 'compact':
      return (shown >= 1000 ? SHORTENED : SHORT).format(shown);
    default:
      return WHOLE.format(whole);
  }
}
