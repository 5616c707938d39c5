/** Only browsers have the key. */
export function useEscapeKey(_isWanted: boolean, _onEscape: () => void) {}
