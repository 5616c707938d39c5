// On phones a running app is complete, and its store brings the next version.

export function useNewVersion(): boolean | undefined {
  return false;
}

export function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  return load();
}
