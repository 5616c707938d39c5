import { DEMO_PEOPLE, type DemoPerson } from '@/backend/demo/people';
import { see } from '@/e2e/steps';
import type { Walk } from '@/e2e/walk';

const HOMES: [DemoPerson, string][] = [
  ['superAdmin', '/dashboard'],
  ['fieldStaff', '/dashboard'],
  ['founder', '/home'],
];

/** A first visit leads to the sign-in, and from there everybody to his own home; who has none can leave again. */
const roles: Walk = async ({ backend, open, signIn, screenshot }) => {
  const page = await open('/');
  await page.getByText('Skip').click();
  await see(page, 'Welcome back');
  await screenshot(page, 'sign-in');
  await signIn(page, 'founder');
  await page.waitForURL('**/home');

  for (const [person, home] of HOMES) {
    // oxlint-disable-next-line no-await-in-loop -- one after the other, as in one office
    const window = await open('/', { as: person, window: 'wide' });
    await window.waitForURL(`**${home}`);
    await screenshot(window, person);
  }

  const path = `users/${DEMO_PEOPLE.wasteStaff.uid}`;
  await backend.records.commit([
    { set: path, data: { ...backend.records.get(path)?.data, role: 'manager' } },
  ]);
  const unknown = await open('/', { as: 'wasteStaff' });
  await see(unknown, 'Finish setting up your access');
  await unknown.getByRole('button', { name: 'Sign out' }).click();
  await see(unknown, 'Welcome back');
};

export default roles;
