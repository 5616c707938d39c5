import { inferStatusTone } from '@/ui/theme/tones';

test.each([
  ['  APPROVED ', 'success'],
  ['Inactive', 'success'],
  ['Awaiting final deliverable upload', 'success'],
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
