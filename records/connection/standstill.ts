/** Small files go in one piece, of which nothing is heard before it has arrived. */
const LONGEST_STANDSTILL_SECONDS = 60;

/**
 * Some networks neither answer nor fail. Calls `giveUp` after a minute without a call of `move`. It counts the seconds,
 * because a phone holds an app's timers while another one is in front: one for the whole time would be due on the return.
 */
export function watchForStandstill(giveUp: () => void) {
  let quietSeconds = 0;
  const timer = setInterval(() => {
    quietSeconds += 1;
    if (quietSeconds < LONGEST_STANDSTILL_SECONDS) return;
    clearInterval(timer);
    giveUp();
  }, 1000);
  return { move: () => void (quietSeconds = 0), stop: () => clearInterval(timer) };
}
