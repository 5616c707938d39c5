/**
 * A browser drops the focus when its control is removed, disabled, or covered by another page, and whoever works with
 * the keyboard has to find his place again. This picks it up for all screens and dialogs: it goes back to the last
 * control that is still there, or to the beginning of a new page.
 */

export const HAS_KEYS = window.matchMedia('(pointer: fine)').matches;

/** The controls that have had the focus, the latest last. */
let trail: HTMLElement[] = [];
/** The page on which the latest got it. */
let path = '';
/** The latest has been disabled since, while its own action or another one runs. It gets the focus back afterwards. */
let waitsFor: 'own' | 'other' | null = null;
/** Since the last click or touch. Phones have no Tab key, and their keyboards must not come up unasked. */
let usesKeyboard = false;
let lastKey = '';
/** It waits while an alert about it is in front. */
let wrongField: HTMLElement | null = null;

export function watchFocus() {
  let frame = 0;
  const changes = new MutationObserver(() => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(pickUpFocus);
  });

  function noteKey(event: KeyboardEvent) {
    lastKey = event.key;
    // Held a little too long, it would press the button that the focus has gone on to as well.
    if (event.repeat && lastKey === 'Enter' && event.target instanceof HTMLButtonElement)
      event.preventDefault();
    if (usesKeyboard || lastKey !== 'Tab') return;
    usesKeyboard = true;
    changes.observe(document, {
      subtree: true,
      childList: true,
      attributeFilter: ['disabled', 'aria-busy', 'aria-hidden'],
    });
  }

  function notePointer() {
    usesKeyboard = false;
    wrongField = null;
    changes.disconnect();
    cancelAnimationFrame(frame);
  }

  window.addEventListener('keydown', noteKey, { capture: true });
  window.addEventListener('pointerdown', notePointer, { capture: true });
  window.addEventListener('focusin', noteFocus);
}

function noteFocus({ target }: FocusEvent) {
  if (!(target instanceof HTMLElement)) return;
  trail = [...trail.filter((control) => control.isConnected && control !== target), target];
  path = window.location.pathname;
  waitsFor = null;
  // A browser is content with a corner of it in sight.
  if (usesKeyboard && lastKey === 'Tab') target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}

function pickUpFocus() {
  if (wrongField && findFront()?.contains(wrongField)) {
    wrongField.focus({ preventScroll: true });
    wrongField = null;
  }
  const latest = trail.at(-1);
  if (!latest) return;
  // Where its own action leaves it disabled, as sending does with an emptied form, there is nothing to wait for.
  if (isShown(latest) && isDisabled(latest) && (isRunning(latest) || waitsFor !== 'own')) {
    waitsFor = isRunning(latest) ? 'own' : 'other';
    return;
  }
  // A menu that has led to another page has done its work.
  const hasLeftMenu = isInMenu(latest) && path !== window.location.pathname;
  if (isShown(latest) && !waitsFor && !hasLeftMenu) return;

  const front = findFront();
  const place = trail.findLast(
    (control) =>
      front?.contains(control) &&
      control !== front &&
      isShown(control) &&
      !isInMenu(control) &&
      // One whose action still runs is waited for.
      (!isDisabled(control) || isRunning(control)),
  );
  if (place) place.focus();
  else focusPage();
}

export function focusPage() {
  const front = findFront();
  if (!front) return;
  // Only for now: while it can take the focus, a click on the page doesn't let the arrow keys scroll what was clicked.
  const release = () => front.removeAttribute('tabindex');
  front.addEventListener('blur', release, { once: true });
  front.addEventListener('pointerdown', release, { once: true });
  front.tabIndex = -1;
  front.style.outline = 'none';
  front.focus({ preventScroll: true });
}

export function focusWrongField(field: HTMLElement) {
  if (!wasPressedByKey()) return;
  wrongField = field.querySelector('input, textarea, button');
  pickUpFocus();
}

export function focusPlace(place: HTMLElement) {
  if (!wasPressedByKey() || place.contains(document.activeElement)) return;
  place.tabIndex = -1;
  place.style.outline = 'none';
  place.focus({ preventScroll: true });
}

/** The dialog on top, or else the page. */
function findFront(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>('main, dialog[open]')].findLast(isShown);
}

const wasPressedByKey = () => usesKeyboard && (lastKey === 'Enter' || lastKey === ' ');
const isShown = (element: HTMLElement) => element.getClientRects().length > 0;
const isDisabled = (control: HTMLElement) => control.matches(':disabled');
const isRunning = (control: HTMLElement) => control.ariaBusy === 'true';
const isInMenu = (control: HTMLElement) => control.closest('nav') !== null;
