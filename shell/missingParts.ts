import type { PageFault } from '@/shell/CrashedScreen';

// On phones a running app is complete, and its store brings the next version.

export const usePageFault: (error: Error) => PageFault | undefined = () => 'crashed';

export function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  return load();
}
