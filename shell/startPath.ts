let startPath = '';

/** The link by which the app was opened last, until its page has been shown. */
export function getStartPath(): string {
  return startPath;
}

export function forgetStartPath() {
  startPath = '';
}

/** Called by the router for each link that the system opens in the app. */
export function redirectSystemPath({ path }: { path: string }): string {
  startPath = path;
  return path;
}
