/** Tries a failed page again. On phones its code is part of the app, so it only has to be drawn again. */
export function retryPage(drawAgain: () => Promise<void>): Promise<void> {
  return drawAgain();
}
