let startPath = '';

/** Returns the link that last opened the app, or an empty string once the linked page has been shown. */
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
