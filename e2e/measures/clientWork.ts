import { DEMO_PEOPLE } from '@/backend/demo/people';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { functionReads, queryReads, measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';
import { control } from '@/e2e/steps';
import { WORKSTREAM_CATALOG } from '@/services/commercial/requests/requestTypes';

const { uid } = DEMO_PEOPLE.founder;
const PROJECT = { projectId: 'demo-project-chemicals-course' };
const PHASE = { ...PROJECT, jobId: 'demo-phase-chemicals-course-2', jobTitle: 'Course days' };
const ACTIVITY = 'demo-phase-chemicals-course-2-4';

export default inBrowser(async ({ backend, open }) => {
  const largeCompany = { projects: 60, phases: 300, activities: 3000, concerns: 400 };
  const { activities } = await writeFiveYears(backend, { largeCompany });
  const crowd = activities.filter(({ companyId }) => companyId === uid).slice(0, 196);
  await backend.records.commit(
    crowd.map(({ taskId }) => ({ update: `project_schedules/${taskId}`, data: PHASE })),
  );

  const page = await open('/', { as: 'founder' });
  const button = (name: string | RegExp) => control(page, name).last();
  const work = [...functionReads(uid, 'projects', 'jobs'), ...queryReads(uid, 'project_schedules', PROJECT)];
  const pages = [
    ...(await measurePageOpening("A client's project, 200 activities in one work phase", {
      as: 'founder',
      from: '/live-projects',
      press: control(page, /^Chemicals course/).first(),
      until: 'Current Focus',
      reads: [...work, ...functionReads(uid, 'client_documents', 'nested_client_documents')],
    })),
    ...(await measurePageOpening('An activity of that work phase, 400 concerns', {
      as: 'founder',
      from: '/concern-details/demo-concern-night-shift-day',
      press: button('Open Related Activity'),
      until: 'Work Hierarchy',
      reads: [{ record: `project_schedules/${ACTIVITY}` }, ...work, ...queryReads(uid, 'client_concerns')],
    })),
    ...(await measurePageOpening('"Completed Activities", 3,000 activities', {
      as: 'founder',
      from: '/',
      press: button(/Completed Activities|Done/),
      until: 'Open activity',
      reads: [...functionReads(uid, 'projects'), ...queryReads(uid, 'project_schedules')],
      runs: 3,
    })),
  ];

  await page.goto(new URL('/workstreams', page.url()).href);
  await button('Show more').waitFor();
  const chips = [...WORKSTREAM_CATALOG.map(({ title }) => title), 'All workstreams'].map((name) =>
    page.getByRole('button', { name, exact: true }),
  );
  return [
    ...pages,
    await measurePresses('Choosing a workstream', chips),
    await measureTyping(
      'Typing a letter in the workstream search',
      page.getByPlaceholder(/^Search workstreams/),
      'air qual',
    ),
  ];
});
