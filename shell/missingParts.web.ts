import { useEffect, useEffectEvent, useState } from 'react';
import { NO_NETWORK } from '@/records/errors';
import { Refusal } from '@/records/refusals';
import type { PageFault } from '@/shell/CrashedScreen';
import { hasAnyEntries } from '@/ui/forms/useUnloadWarning.web';
import { useOnReturn } from '@/ui/loading/useOnReturn';

// A browser loads each page's script when it is needed. It isn't to be had without a network, and when the host gets another
// version of the app, the scripts are gone that an open page hasn't loaded yet.

const PATIENCE_MS = 3000;
/** What follows a sign-in or another action is still on its way. */
const LAST_MOMENT_MS = 1000;
const JUST_NOW_MS = 15_000;

/**
 * Why a page can't be shown. Undefined until that is known, and while the app is loaded again. That happens by itself as soon
 * as it helps and nobody loses what he has typed.
 */
export function usePageFault(error: Error): PageFault | undefined {
  const [fault, setFault] = useState<PageFault>();
  const isCovered = useOnReturn(() => {});
  const mayReload = useEffectEvent(() => !isCovered() && !hasAnyEntries());
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    /** `isMissing`: the page's script couldn't be loaded. The router remembers that until the app is loaded again. */
    async function look(isMissing: boolean, canHelp: boolean) {
      const host = await askHost();
      if (isOver) return;
      if (host === 'current' && !(isMissing && canHelp)) setFault('crashed');
      else if (host !== 'unreachable' && canHelp && mayReload()) void reloadSoon();
      else if (host === 'outdated') setFault('outdated');
      else {
        setFault(host === 'unreachable' ? 'offline' : 'online');
        // Whatever has failed without a network deserves another try.
        timer = setTimeout(() => void look(true, true), PATIENCE_MS);
      }
    }
    void look(error.name === 'AsyncRequireError', !wasJustReloaded());
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [error]);
  return fault;
}

/** Loads a part of the app that a page needs only now. The error is for the user. */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load();
  } catch (error) {
    if ((await askHost()) !== 'outdated') throw new Error(NO_NETWORK, { cause: error });
    if (!hasAnyEntries() && !wasJustReloaded()) return reloadSoon();
    throw new Refusal('There is a new version of the app. Reload this page, then try again.', {
      cause: error,
    });
  }
}

/** Without a network the browser would put its own page in place of the app. */
export async function reloadApp() {
  if ((await askHost()) !== 'unreachable') window.location.reload();
}

function reloadSoon(): Promise<never> {
  setTimeout(() => window.location.reload(), LAST_MOMENT_MS);
  return new Promise(() => {});
}

async function askHost(): Promise<'current' | 'outdated' | 'unreachable'> {
  const own = [...document.querySelectorAll('script[defer]')].map((script) => script.getAttribute('src')!);
  try {
    const answer = await fetch('/', { cache: 'no-store', signal: AbortSignal.timeout(PATIENCE_MS) });
    const page = await answer.text();
    const isOther = answer.ok && page.includes('id="root"') && !own.every((script) => page.includes(script));
    return isOther && !__DEV__ ? 'outdated' : 'current';
  } catch {
    return 'unreachable';
  }
}

/** Then it hasn't helped, and would go on for ever. */
function wasJustReloaded(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start?.type === 'reload' && performance.now() < JUST_NOW_MS;
}
