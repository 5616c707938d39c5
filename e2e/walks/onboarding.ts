import type { Walk } from '@/e2e/walk';

/** The screens that the onboarding shows, by the name of its picture. */
const PICTURES = {
  'client-dashboard': '/home',
  'service-requests': '/requests',
  'project-tracker': '/tracker',
  'documents-support': '/documents',
};

/** Somebody new is shown the portal. Renews its pictures too: they go from .cache/screenshots to assets/onboarding. */
const onboarding: Walk = async ({ open, screenshot }) => {
  const page = await open('/');
  const next = page.getByRole('button', { name: 'Continue' });
  for (const title of ['Your work at a glance', 'Request a service', 'Follow progress live']) {
    // oxlint-disable-next-line no-await-in-loop -- one after the other
    await page.getByText(title).waitFor();
    // oxlint-disable-next-line no-await-in-loop
    await next.click();
  }
  await page.getByRole('button', { name: 'Get started' }).click();
  await page.getByText('Welcome back').waitFor();
  await page.goto(new URL('/', page.url()).href);
  await page.getByText('Welcome back').waitFor();

  const client = await open('/', { as: 'founder' });
  for (const [picture, address] of Object.entries(PICTURES)) {
    // oxlint-disable no-await-in-loop
    await client.goto(new URL(address, client.url()).href);
    // A picture of everything loaded, charts and all.
    await client.waitForTimeout(1500);
    await screenshot(client, picture);
    // oxlint-enable no-await-in-loop
  }
};

export default onboarding;
