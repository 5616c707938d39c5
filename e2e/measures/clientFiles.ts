import { DEMO_PEOPLE } from '@/backend/demo/people';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { functionReads, measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';

const COMPANY = DEMO_PEOPLE.founder.uid;
const FILTERS = ['Company Updates', 'Reports & Files', 'Quotes', 'Other', 'All'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { largeCompany: { requests: 500, projects: 200, documents: 1000 } });
  const page = await open('/', { as: 'founder' });
  const search = page.getByPlaceholder(/^Search files/);
  const opening = await measurePageOpening('Files & Reports, 1,000 documents', {
    as: 'founder',
    from: '/profile',
    press: page.getByRole('tab', { name: 'Files & Reports' }),
    until: 'Showing 1-12',
    reads: [
      ...backend.records
        .list('projects')
        .filter(({ data }) => data.companyId === COMPANY)
        .flatMap(({ path }) => [{ record: `${path}/commercial/billing` }, `${path}/billing_submissions`]),
      ...functionReads(
        COMPANY,
        'client_documents',
        'nested_client_documents',
        'project_requests',
        'projects',
        'jobs',
      ),
      { collection: 'project_schedules', where: [['companyId', '==', COMPANY]] },
      { collection: 'project_schedules', where: [['clientId', '==', COMPANY]] },
    ],
  });

  const filters = FILTERS.map((name) => page.getByRole('button', { name: new RegExp(`^${name}\\s\\d+$`) }));
  return [
    ...opening,
    await measurePresses('Choosing a filter', filters),
    await measureTyping('Typing a letter in the search', search, 'mill wat'),
  ];
});
