import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { pageAgainstBareReads } from '@/e2e/bench/pages';
import { slowedLetters, slowedPresses } from '@/e2e/bench/presses';

const FILTERS = ['Open', 'Acknowledged', 'Resolved', 'All', 'Open', 'All'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { concerns: 5000 });
  const page = await open('/concerns/demo-concern-ladder', { as: 'superAdmin' });
  const filters = FILTERS.map((name) => page.getByRole('button', { name, exact: true }));
  return [
    ...(await pageAgainstBareReads('The concerns tab, 5,000 concerns', {
      as: 'superAdmin',
      from: '/concerns/demo-concern-ladder',
      press: page.getByRole('button', { name: 'Back', exact: true }),
      until: 'Showing 1-10',
      reads: ['client_concerns'],
      runs: 3,
    })),
    await slowedPresses('Another filter of the concerns', filters),
    await slowedLetters('A letter in their search', page.getByPlaceholder(/^Search concern/), 'the gate'),
  ];
});
