/** Another try at a page that has failed. Phones have its code on board, so drawing it again is all there is to do. */
export function retryPage(drawAgain: () => Promise<void>): Promise<void> {
  return drawAgain();
}
