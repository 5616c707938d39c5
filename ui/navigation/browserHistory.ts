/**
 * Lets a sheet or a page with unsaved entries handle the browser's Back, which no page can refuse: the step is undone
 * before the router notices it. Sheets have no entries of their own in the history, so nothing has to be removed when
 * they close, and the router may push, replace and go back at any time.
 */

/** Stored beside the router's own state in each entry of the history, and so it survives a reload. */
interface Place {
  /** Counted from the entry with which the app was opened. */
  position: number;
  /** A copy of that first entry. Back from the first entry itself leaves the app, and can't be undone. */
  isSpare?: boolean;
}

export interface BackTaker {
  /** A layer is above the page, whichever of them was registered first. */
  kind: 'layer' | 'page';
  /** `goOn` continues with the step after all. */
  onBack: (goOn: () => void) => void;
}

/** The last one is in front. */
const takers: BackTaker[] = [];
/** The entry that the router shows. */
let shown: { place: Place; state: object | null; address: string };
/** Whether the next step is the app's own. */
let isOwnStep = false;
/** The length of the step that is being undone. */
let undoneStep = 0;
/** The router's state of every entry that this page has written, by position. */
const states: (object | null)[] = [];
/**
 * The router's own step, until the browser has taken it. The router waits 100 ms for that and then writes to the entry
 * where it believes to be. A slow browser is still at the one before, so the router is shown where it is going, and what
 * it writes waits for the arrival.
 */
let coming: { state: object | null; writes: (() => void)[] } | undefined;
/** What goes on after the next step. */
const waiting: (() => void)[] = [];

const { history } = window;
const browser = {
  pushState: history.pushState.bind(history),
  replaceState: history.replaceState.bind(history),
  go: history.go.bind(history),
};

/** Call it before the router starts: the router must be the second to learn of a step. */
export function watchHistory() {
  write('replaceState', readPlace() ?? { position: 0 }, readState());
  history.pushState = (state: object | null, _title, address) =>
    afterArrival(state, () => write('pushState', { position: shown.place.position + 1 }, state, address));
  history.replaceState = (state: object | null, _title, address) =>
    afterArrival(state, () => write('replaceState', readPlace() ?? shown.place, state, address));
  history.go = (step = 0) => {
    const state = states[shown.place.position + step];
    if (step !== 0 && state !== undefined) coming = { state, writes: [] };
    go(step);
  };
  Object.defineProperty(history, 'state', { get: () => (coming ? coming.state : readState()) });
  window.addEventListener('popstate', followStep, { capture: true });
}

/** Registers somebody who handles Back, until the returned function is called. */
export function takeBack(taker: BackTaker): () => void {
  if (taker.kind === 'layer') takers.push(taker);
  else takers.unshift(taker);
  keepSpare();
  return () => void takers.splice(takers.indexOf(taker), 1);
}

/** Goes on once the router's next step has been taken, also where a slow browser takes it late. */
export function afterStep(goOn: () => void) {
  waiting.push(goOn);
  // The router must be the first to learn of the step.
  window.addEventListener('popstate', goOnNow, { once: true });
}

function goOnNow() {
  waiting.splice(0).forEach((goOn) => goOn());
}

function followStep(event: PopStateEvent) {
  // An entry without a place is new: somebody has changed the address after its "#".
  const place = readPlace() ?? { position: shown.place.position + 1 };
  const step = place.position - shown.place.position;
  const taker = isOwnStep || !readPlace() ? undefined : takers.at(-1);
  const leavesApp = !isOwnStep && step === -1 && shown.place.isSpare;
  const undone = undoneStep;
  const writes = coming?.writes ?? [];
  isOwnStep = false;
  undoneStep = 0;
  coming = undefined;

  if (step === 0 && undone) {
    event.stopImmediatePropagation();
    // Only now, because the taker may use the router.
    taker?.onBack(() => go(undone));
  } else if (leavesApp && taker?.kind !== 'layer') {
    event.stopImmediatePropagation();
    // There may be no earlier page, or the user may stay for his entries: then this entry becomes the spare one.
    write('replaceState', place, shown.state, shown.address);
    browser.go(-1);
  } else if (taker && step !== 0) {
    event.stopImmediatePropagation();
    undoneStep = step;
    browser.go(-step);
  } else {
    write('replaceState', place, readState());
    // The router no longer waits for this step, and would take it for the user's.
    if (writes.length > 0) event.stopImmediatePropagation();
    writes.forEach((writeNow) => writeNow());
    keepSpare();
    if (writes.length > 0) goOnNow();
  }
}

function go(step: number) {
  isOwnStep = true;
  browser.go(step);
}

function afterArrival(state: object | null, writeNow: () => void) {
  if (!coming) return writeNow();
  coming.state = state;
  coming.writes.push(writeNow);
}

function keepSpare() {
  if (shown.place.position > 0 || takers.at(-1)?.kind !== 'layer') return;
  write('pushState', { position: 1, isSpare: true }, readState());
}

function write(
  how: 'pushState' | 'replaceState',
  place: Place,
  state: object | null,
  address?: string | URL | null,
) {
  browser[how]({ ...state, place }, '', address);
  shown = { place, state, address: window.location.href };
  if (how === 'pushState') states.length = place.position;
  states[place.position] = state;
  // A new entry ends any step that was under way.
  if (how === 'pushState') isOwnStep = false;
}

function readPlace(): Place | undefined {
  return readState()?.place;
}

/** The browser takes any value here, but the router and this file only keep maps. */
function readState() {
  return Reflect.get(Object.getPrototypeOf(history), 'state', history) as { place?: Place } | null;
}
