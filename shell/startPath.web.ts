// Read at startup, because navigating in the app changes the URL.
let startPath = window.location.href;

export function getStartPath(): string {
  return startPath;
}

export function forgetStartPath() {
  startPath = '';
}
