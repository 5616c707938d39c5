/** Whether a modal may open now. */
export function useModalTurn(wanted: boolean): boolean {
  return wanted;
}
