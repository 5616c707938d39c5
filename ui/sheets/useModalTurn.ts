/** Whether a modal that wants to show may do so now. */
export function useModalTurn(wanted: boolean): boolean {
  return wanted;
}
