import { type FileAlerts, openFile } from '@/ui/files/openFile';

const FAILED: FileAlerts['failed'] = ['Open failed', 'Could not open this billing file.'];

export function openBillingFile(url: string | null | undefined) {
  void openFile(url, {
    missing: ['File unavailable', 'This billing file is not available yet.'],
    refused: FAILED,
    failed: FAILED,
  });
}
