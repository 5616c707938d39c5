export type CounterFormat = 'number' | 'percent' | 'currency' | 'compact';

// Create these only once. A counter formats its value sixty times a second, and creating a format takes a hundred times as long as
// using it.
const WHOLE = new Intl.NumberFormat();
const [COMPACT_WHOLE, COMPACT] = [0, 1].map(
  (maximumFractionDigits) => new Intl.NumberFormat(undefined, { notation: 'compact', maximumFractionDigits }),
) as [Intl.NumberFormat, Intl.NumberFormat];

export function formatCounterValue(value: number, format: CounterFormat, currency = 'NGN'): string {
  const shown = Number.isFinite(value) ? value : 0;
  // Otherwise, -0.4 would be rounded to "-0".
  const whole = Math.round(shown) || 0;
  switch (format) {
    case 'percent':
      return `${whole}%`;
    case 'currency':
      return `${currency} ${WHOLE.format(whole)}`;
    case 'compact':
      return (shown >= 1000 ? COMPACT : COMPACT_WHOLE).format(shown);
    default:
      return WHOLE.format(whole);
  }
}
