import { createCopier, itemAtCyclicIndex, putRecords } from '@/e2e/bench/copies';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';

const SOURCES = [
  'project_requests',
  'project_schedules',
  'client_concerns',
  'client_notifications',
  'admin_notifications',
  'staff_messages',
];
const FILTERS = ['Unread', 'Staff', 'Activities', 'System', 'Total'];

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { concerns: 1000 });
  const threads = backend.records.list('staff_messages');
  await putRecords(
    backend.records,
    Array.from({ length: 500 }, (_, index) => {
      const { data } = itemAtCyclicIndex(threads, index);
      return [
        `staff_messages/thread-${index}`,
        createCopier(data, { subject: `Question ${index}` }, index * 3)(data),
      ];
    }),
  );

  const page = await open('/', { as: 'superAdmin', window: 'wide' });
  const filters = FILTERS.map((name) => page.getByRole('button', { name: new RegExp(`^\\d+ ${name}$`) }));
  return [
    ...(await measurePageOpening('The notification centre after five years', {
      as: 'superAdmin',
      from: '/client-messages',
      press: page.getByText('Notifications', { exact: true }),
      until: 'Showing 1-15',
      reads: SOURCES,
      runs: 2,
    })),
    await measurePresses('Choosing a filter', filters),
    await measureTyping(
      'Typing a letter in the search',
      page.getByPlaceholder('Search notifications...'),
      'sampling',
    ),
  ];
});
