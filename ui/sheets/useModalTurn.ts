/** Whether a modal may open now. */
export function useModalTurn(wanted: boolean): boolean {
  return wanted;
}

/** Resolves when something of the system may open over the app. */
export async function untilModalsAreGone(): Promise<void> {}
