import type { Page } from 'playwright-core';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { functionReads, queryReads, measurePageOpening } from '@/e2e/bench/pages';

// Measures the two pages on which clients see all of their company's work. On `page`, the client must already be signed in.

const { uid } = DEMO_PEOPLE.founder;
const opening = { as: 'founder', from: '/requests' } as const;
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

export function measureHome(name: string, page: Page, runs?: number) {
  return measurePageOpening(name, {
    ...opening,
    press: tab(page, 'Home'),
    until: 'Upcoming Activity',
    reads: [
      ...functionReads(uid, 'projects', 'client_documents'),
      ...queryReads(uid, 'project_schedules'),
      ...queryReads(uid, 'client_notifications'),
    ],
    runs,
  });
}

export function measureTracker(name: string, page: Page, runs?: number) {
  const kinds = ['projects', 'jobs', 'project_requests', 'client_documents', 'nested_client_documents'];
  return measurePageOpening(name, {
    ...opening,
    press: tab(page, 'Projects'),
    until: 'scheduled day',
    reads: [
      ...functionReads(uid, ...kinds),
      ...queryReads(uid, 'project_schedules'),
      ...queryReads(uid, 'client_notifications'),
      ...queryReads(uid, 'client_concerns'),
    ],
    runs,
  });
}
