import { formatMoney } from '@/services/commercial/quotations/formatMoney';

test.each([
  ['1,250,000', undefined, /^(NGN|₦)\s?1,250,000$/],
  [0, 'USD', /^\$0$/],
  ['about 5', 'NGN', /^NGN about 5$/],
  [12.5, 'naira', /^naira 12.5$/],
  ['', 'NGN', /^Quotation not available$/],
])('%j in %s reads as money', (amount, currency, expected) => {
  expect(formatMoney(amount, currency)).toMatch(expected);
});
