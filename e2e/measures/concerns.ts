import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';

const FILTERS = ['Open', 'Acknowledged', 'Resolved', 'All', 'Open', 'All'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { concerns: 5000 });
  const page = await open('/concerns/demo-concern-ladder', { as: 'superAdmin' });
  const filters = FILTERS.map((name) => page.getByRole('button', { name, exact: true }));
  return [
    ...(await measurePageOpening('The concerns tab, 5,000 concerns', {
      as: 'superAdmin',
      from: '/concerns/demo-concern-ladder',
      press: page.getByRole('button', { name: 'Back', exact: true }),
      until: 'Showing 1-10',
      reads: ['client_concerns'],
      runs: 3,
    })),
    await measurePresses('Choosing a filter', filters),
    await measureTyping(
      'Typing a letter in the search',
      page.getByPlaceholder(/^Search concern/),
      'the gate',
    ),
  ];
});
