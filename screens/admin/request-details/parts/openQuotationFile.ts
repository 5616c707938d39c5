import { openFile } from '@/ui/files/openFile';

/** Opens a quotation or one of its supporting documents. */
export function openQuotationFile(url: string | null) {
  void openFile(url, {
    missing: ['File unavailable', 'This quotation file does not have an openable link.'],
    refused: ['Cannot open file', 'This file link could not be opened on this device.'],
    failed: ['Open failed', 'Unable to open this quotation file right now.'],
  });
}
