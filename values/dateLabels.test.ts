import { formatLongDate, formatShortDate } from '@/values/dateLabels';

test('dates are written the same everywhere', () => {
  const date = new Date(2026, 8, 5, 12);
  expect([formatShortDate(date), formatLongDate(date)]).toEqual(['05 Sep 2026', 'September 5, 2026']);
  expect([formatShortDate(null), formatLongDate('soon')]).toEqual(['', '']);
});
