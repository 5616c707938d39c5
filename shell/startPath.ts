let startPath = '';

/** The link by which the app was last entered, as the system gave it. */
export function getStartPath(): string {
  return startPath;
}

/** Called by the router for each link that the system opens in the app. */
export function redirectSystemPath({ path }: { path: string }): string {
  startPath = path;
  return path;
}
