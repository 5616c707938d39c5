import { inferStatusTone } from '@/ui/theme/tones';

test.each([
  ['  APPROVED ', 'success'],
  ['Inactive', 'danger'],
  ['payment_overdue', 'danger'],
  ['Awaiting final deliverable upload', 'warning'],
  ['Correction Resolved', 'success'],
  ['Correction Cancelled', 'danger'],
  ['Request declined', 'danger'],
  ['Revision Requested', 'warning'],
  ['awaiting_po', 'warning'],
  ['New Request', 'info'],
  ['Quotation Sent', 'default'],
  ['   ', 'default'],
  [undefined, 'default'],
])('"%s" has the tone "%s"', (label, tone) => {
  expect(inferStatusTone(label)).toBe(tone);
});
