import type { Locator, Page } from 'playwright-core';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import type { Backend } from '@/backend/server';
import type { Stage } from '@/e2e/walk';

const COMPANY = { companyId: DEMO_PEOPLE.founder.uid };
const OPENINGS = 7;
const FILTERS = ['Under Review', 'Needs Action', 'All', 'Sent', 'Active', 'All'];

/** Milliseconds at the requests tab of a client whose company has 500 requests and 200 projects. */
export async function measureRequests({ backend, open }: Stage): Promise<Record<string, number[]>> {
  await multiply(backend, 'project_requests', 500);
  await multiply(backend, 'projects', 200);
  const page = await open('/', { as: 'founder' });
  const untilCards: number[] = [];
  const bareCalls: number[] = [];
  for (let i = 0; i < OPENINGS; i++) {
    // oxlint-disable no-await-in-loop -- one at a time is what is measured
    await page.goto(new URL('/', page.url()).href);
    const calls = collectCalls(page);
    const tab = await locate(page.getByRole('tab', { name: 'Create Request' }));
    // Both begin at rest.
    await page.waitForTimeout(1000);
    untilCards.push(await openList(page, tab));
    await page.waitForTimeout(1000);
    bareCalls.push(await callAgain(page, calls));
    // oxlint-enable no-await-in-loop
  }

  const search = await locate(page.getByPlaceholder('Search requests, codes, status...'));
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const presses = FILTERS.map((name) => async () => {
    // The chosen filter moves the others.
    const [x, y] = await locate(page.getByRole('button', { name, exact: true }));
    await page.waitForTimeout(300);
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    // As long as a finger stays.
    await page.waitForTimeout(80);
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  });
  const filterDelays = await watchDelays(page, presses);
  await page.touchscreen.tap(...search);
  const letters = 'mill wat'.split('').map((letter) => () => page.keyboard.type(letter));
  return {
    'Requests tab, 500 requests: until cards stand': untilCards,
    '  the bare server calls that fetch them': bareCalls,
    '  another filter drawn, processor slowed 4 times': filterDelays,
    '  a letter in the search drawn, the same': await watchDelays(page, letters),
  };
}

/** Copies the company's records until there are so many. */
async function multiply({ records }: Backend, collection: string, count: number) {
  const present = records.list(collection, COMPANY);
  await records.commit(
    Array.from({ length: count - present.length }, (_, index) => ({
      set: `${collection}/copy-${index}`,
      data: present[index % present.length]!.data,
    })),
  );
}

/** From the press until the foot of the list stands below its cards. */
async function openList(page: Page, tab: [x: number, y: number]): Promise<number> {
  const watch = await page.evaluateHandle(() => {
    const opened = new Promise<number>((resolve) => {
      function look(pressedAt: number) {
        const texts = [...document.querySelectorAll('[aria-live]')].map(({ textContent }) => textContent);
        if (texts.some((text) => text?.startsWith('Showing 1-10'))) resolve(performance.now() - pressedAt);
        else requestAnimationFrame(() => look(pressedAt));
      }
      addEventListener('click', ({ timeStamp }) => look(timeStamp), { capture: true, once: true });
    });
    return { opened };
  });
  await page.touchscreen.tap(...tab);
  return watch.evaluate(({ opened }) => opened);
}

interface Call {
  url: string;
  method: string;
  headers: Record<string, string>;
  body: string;
}

function collectCalls(page: Page): Call[] {
  const calls: Call[] = [];
  page.on('request', (request) => {
    if (request.method() !== 'POST' || !request.url().endsWith('/clientGetBusinessRecords')) return;
    calls.push({
      url: request.url(),
      method: 'POST',
      headers: request.headers(),
      body: request.postData() ?? '',
    });
  });
  return calls;
}

function callAgain(page: Page, calls: Call[]): Promise<number> {
  return page.evaluate(async (wanted) => {
    const start = performance.now();
    await Promise.all(wanted.map(async ({ url, ...call }) => (await fetch(url, call)).json()));
    return performance.now() - start;
  }, calls);
}

/** Looking for an element keeps the page busy, so it happens before anything is measured. */
async function locate(element: Locator): Promise<[x: number, y: number]> {
  const { x, y, width, height } = (await element.boundingBox())!;
  return [x + width / 2, y + height / 2];
}

/** From each press to the drawing that it led to, as the browser itself takes it. */
async function watchDelays(page: Page, presses: (() => Promise<void>)[]): Promise<number[]> {
  const watch = await page.evaluateHandle(() => {
    const seen = { longest: 0 };
    new PerformanceObserver((list) => {
      // Not those of the pointer on its way to the press.
      const entries = (list.getEntries() as PerformanceEventTiming[]).filter(
        ({ interactionId }) => interactionId,
      );
      seen.longest = Math.max(seen.longest, ...entries.map(({ duration }) => duration));
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
    return seen;
  });
  const delays: number[] = [];
  for (const press of presses) {
    // oxlint-disable no-await-in-loop -- one after the other, as one person presses
    await press();
    // The cards out of sight follow.
    await page.waitForTimeout(800);
    delays.push(
      await watch.evaluate((seen) => {
        const { longest } = seen;
        seen.longest = 0;
        return longest;
      }),
    );
    // oxlint-enable no-await-in-loop
  }
  return delays;
}
