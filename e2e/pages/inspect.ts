import type { Page, Response } from 'playwright-core';
import type { Stage } from '@/e2e/walk';

/** Words that only a fault puts on a page. */
const SLIPS = /\b(undefined|NaN|Invalid Date)\b|\[object Object\]/;

/** How pages say that they lack what their address names, or that a load has failed. */
const FAILURES =
  /not found|No project found|Deliverable unavailable|can't be shown|Try again$|updates? paused|loaded last|available later/im;

export interface Visit {
  address: string;
  /** Of its screenshot. */
  name: string;
}

/** Opens the addresses one after the other, and returns what is wrong with their pages. */
export async function inspectPages(stage: Stage, page: Page, visits: Visit[]): Promise<string[]> {
  const findings: string[] = [];
  // oxlint-disable no-await-in-loop -- one window shows one page
  for (const { address, name } of visits) {
    const faults = await inspectPage(page, () => page.goto(new URL(address, page.url()).href));
    await stage.screenshot(page, name);
    findings.push(...faults.map((fault) => `${name}: ${fault}`));
  }
  // oxlint-enable no-await-in-loop
  return findings;
}

/** What is wrong with the page to which a step leads. */
export async function inspectPage(page: Page, step: () => Promise<unknown>): Promise<string[]> {
  const faults: string[] = [];
  const noteRefusal = (response: Response) => {
    if (response.status() >= 403)
      faults.push(`${response.status()} from ${new URL(response.url()).pathname}`);
  };
  page.on('response', noteRefusal);
  await step();
  const hasLoaded = await page.evaluate(waitForLoads);
  page.off('response', noteRefusal);

  const text = await page.locator('body').innerText();
  const said = [SLIPS, FAILURES].flatMap((words) => words.exec(text)?.[0] ?? []);
  faults.push(...said.map((words) => `says "${words}"`));
  if (!hasLoaded) faults.push('never finishes loading');
  if (await page.evaluate(scrollsSideways)) faults.push('scrolls sideways');
  if (!(await page.evaluate(isNamed))) faults.push('has no name for screen readers');
  return faults;
}

/** Fails a walk with all that it has found, and with every read that the backend has refused meanwhile. */
export function expectNoFindings({ refusedReads }: Stage, findings: string[]) {
  const all = [...findings, ...[...refusedReads].map((read) => `refused: ${read}`)];
  if (all.length > 0) throw new Error(`These pages aren't right:\n${all.join('\n')}`);
}

/** Runs in the browser: until the page has its title, and no spinner or skeleton has been in sight for a moment. */
async function waitForLoads(): Promise<boolean> {
  const isWaiting = () =>
    ![...document.querySelectorAll('h1')].some((title) => title.checkVisibility()) ||
    document.getAnimations().some(({ effect }) => {
      const element = (effect as KeyframeEffect).target;
      return element?.closest('[role=progressbar], [data-testid=skeleton]') && element.checkVisibility();
    });

  const end = Date.now() + 20_000;
  for (let quietLooks = 0; quietLooks < 4; quietLooks = isWaiting() ? 0 : quietLooks + 1) {
    if (Date.now() > end) return false;
    // oxlint-disable-next-line no-await-in-loop -- one look after the other
    await new Promise((resolve) => void setTimeout(resolve, 60));
  }
  return true;
}

/** Runs in the browser. Pages scroll inside the window; rows of chips are meant to scroll sideways, pages aren't. */
function scrollsSideways(): boolean {
  const pages = [...document.querySelectorAll('#root *')].filter(
    (element) => getComputedStyle(element).overflowY === 'auto' && element.clientHeight > innerHeight / 2,
  );
  return [document.documentElement, ...pages].some((page) => page.scrollWidth > page.clientWidth + 1);
}

/** Runs in the browser. The page is called the same as its tab. */
function isNamed(): boolean {
  const main = [...document.querySelectorAll('main')].find((page) => page.checkVisibility());
  return Boolean(main?.ariaLabel) && document.title.startsWith(`${main?.ariaLabel} ·`);
}
