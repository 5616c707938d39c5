import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';

const VIEWS = ['Project Map', 'List View', 'Project Map', 'List View'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { concerns: 1500 });
  const page = await open('/admin-access', { as: 'superAdmin', window: 'wide' });
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  return [
    ...(await measurePageOpening('The projects hub, 20,000 activities', {
      as: 'superAdmin',
      from: '/admin-access',
      press: page.getByRole('navigation').getByText('Projects', { exact: true }),
      until: 'Showing 1-10',
      reads: ['projects', { group: 'jobs' }, 'project_schedules', 'client_concerns'],
      runs: 2,
    })),
    await measurePresses('Switching the view', VIEWS.map(button)),
    await measureTyping(
      'Typing a letter in the search',
      page.getByPlaceholder('Search projects'),
      'mill wat',
    ),
  ];
});
