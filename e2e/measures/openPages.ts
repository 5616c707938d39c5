import type { Page } from 'playwright-core';
import { type Figure, inTurn } from '@/e2e/bench/figures';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { comeToRest, inBrowser } from '@/e2e/bench/inBrowser';
import { confirmAlert, press } from '@/e2e/steps';

/** The pages that show whole collections. Each is opened at its address, and stands once it shows this text. */
const PAGES = [
  { name: 'The projects hub', address: '/projects', until: 'Showing 1-10', limit: 2000 },
  { name: 'The audit', address: '/app-audit', until: 'Cross-App Audit Feed', limit: 1000 },
  { name: 'The notification centre', address: '/notifications', until: 'Showing 1-15', limit: 1000 },
];
const NOTES = 3;
const LONGEST_OPENING_MS = 120_000;

/** What it costs an administrator's open page that somebody in the field writes a progress note. */
export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend, { concerns: 1000 });
  const staff = await open('/task-details/demo-phase-sampling-2', { as: 'fieldStaff' });
  const figures = await inTurn(PAGES.length, async (index): Promise<Figure[]> => {
    const { name, address, until, limit } = PAGES[index]!;
    const page = await open('/admin-access', { as: 'superAdmin', window: 'wide' });
    await page.goto(new URL(`/(admin)${address}`, page.url()).href);
    await page.getByText(until).first().waitFor({ timeout: LONGEST_OPENING_MS });
    await comeToRest(page);
    const costs = await inTurn(NOTES, () => watchWork(page, () => writeNote(staff)));
    await page.context().close();
    return [
      {
        name: `${name}, processor time for one progress note`,
        values: costs.map(({ total }) => total),
        limit,
      },
      { name: '  the longest it was busy at a stretch', values: costs.map(({ longest }) => longest) },
    ];
  });
  return figures.flat();
});

async function writeNote(staff: Page) {
  await staff.getByRole('textbox', { name: 'Progress Note' }).fill('Two corners are done.');
  await press(staff, 'Log Progress Note');
  await confirmAlert(staff, 'Progress note logged');
}

/** The processor time that the page takes until it has come to rest after an event elsewhere. */
async function watchWork(page: Page, event: () => Promise<void>) {
  const watch = await page.evaluateHandle(() => {
    const stretches = [0];
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) stretches.push(duration);
    }).observe({ type: 'longtask' });
    return stretches;
  });
  const devtools = await page.context().newCDPSession(page);
  // Without the waiting for a processor that others use.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await event();
  // The news is on its way, and the page gathers it before it loads.
  await page.waitForTimeout(1000);
  await comeToRest(page);
  const { metrics } = await devtools.send('Performance.getMetrics');
  await devtools.detach();
  const total = metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  return { total, longest: Math.max(...(await watch.jsonValue())) };
}
