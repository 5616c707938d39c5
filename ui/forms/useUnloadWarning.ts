/** Lets the browser ask before it reloads or closes the page. Phones have neither. */
export function useUnloadWarning(_isWanted: boolean) {}
