import { DEMO_PEOPLE } from '@/backend/demo/people';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { functionReads, measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';

const FILTERS = ['Under Review', 'Needs Action', 'All', 'Sent', 'Active', 'All'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { largeCompany: { requests: 500, projects: 200 } });
  const page = await open('/', { as: 'founder' });
  const filters = FILTERS.map((name) => page.getByRole('button', { name, exact: true }));
  const search = page.getByPlaceholder('Search requests, codes, status...');
  return [
    ...(await measurePageOpening("A client's requests tab, 500 requests", {
      as: 'founder',
      from: '/',
      press: page.getByRole('tab', { name: 'Create Request' }),
      until: 'Showing 1-10',
      reads: functionReads(DEMO_PEOPLE.founder.uid, 'project_requests', 'projects'),
    })),
    await measurePresses('Choosing a filter', filters),
    await measureTyping('Typing a letter in the search', search, 'mill wat'),
  ];
});
