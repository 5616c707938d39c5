import { type FileAlerts, openFile } from '@/ui/files/openFile';

const ALERTS: FileAlerts = {
  missing: ['File Unavailable', 'This file does not have a downloadable link yet.'],
  refused: ['Cannot Open File', 'This file link could not be opened.'],
  failed: ['Open Failed', 'Unable to open this file right now.'],
};

export function openRequestFile(url: string | null | undefined) {
  void openFile(url, ALERTS);
}
