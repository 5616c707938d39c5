import { formatGroupedMoney } from '@/values/money';

test.each([
  ['1950000', 'NGN', 'NGN 1,950,000'],
  [' 1,500,000.50 ', 'USD', 'USD 1,500,000.50'],
  ['999', '', 'NGN 999'],
  [1234.5, null, 'NGN 1,234.5'],
  [' ', 'NGN', ''],
  [null, 'NGN', ''],
])('the amount %s in %s reads "%s"', (amount, currency, text) => {
  expect(formatGroupedMoney(amount, currency)).toBe(text);
});
