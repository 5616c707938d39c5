// Teaches the browser to load parts of the app later.
import 'expo';
import { loadPages } from '@/shell/pageScripts.web';
import { watchFocus } from '@/ui/keyboard/keyboardFocus';
import { watchHistory } from '@/ui/navigation/browserHistory';

declare global {
  var __loadBundleAsync: (path: string) => Promise<void>;
}

// The bundler puts whatever two pages share into one common script. Named here, the layouts and the way in belong to
// the first script instead, so that the common one holds only what signed-in people need.
require.context('../routes', true, /\/_layout\.tsx$|^\.\/(\(auth\)\/.+|index|\+not-found)\.tsx$/);

/** `scripts/exportWeb.mjs` keeps the browser from loading the common script. It comes with the first page that needs it. */
function loadCommonScriptOnDemand() {
  const common = document.querySelector('meta[name=common-script]')?.getAttribute('content');
  const load = globalThis.__loadBundleAsync;
  // One after the other: a page that is run before what it imports is there stays broken.
  if (common) globalThis.__loadBundleAsync = (path) => load(common).then(() => load(path));
}

/** Whether a route file belongs to the page that the browser asks for. */
function isAskedFor(file: string): boolean {
  const route = file.replace(/^\.|\/\([^)]+\)|(\/index)?\.\w+$/g, '').replace(/\[\w+\]/g, '[^/]+');
  return new RegExp(`^${route}/?$`).test(window.location.pathname);
}

async function start() {
  // The page's own parts come before the first drawing. Otherwise React would draw nothing first, and then hold back
  // each layer that arrives for 300 ms.
  await loadPages(isAskedFor);
  require('expo-router/entry');
}

loadCommonScriptOnDemand();
watchHistory();
watchFocus();
void start();
