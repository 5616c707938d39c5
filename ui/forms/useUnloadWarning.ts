/** Makes the browser ask before it reloads or closes the page. Phones do neither. */
export function useUnloadWarning(_isWanted: boolean) {}
