// Read while the app starts: moving through the app changes the browser's address.
const startPath = window.location.href;

export function getStartPath(): string {
  return startPath;
}
