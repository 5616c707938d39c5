import type { WrittenInvoicePdf } from '@/services/commercial/invoices/writeInvoicePdf';

export function writeInvoicePdfToDevice(bytes: Uint8Array): WrittenInvoicePdf {
  return { fileUri: null, blob: new Blob([new Uint8Array(bytes)], { type: 'application/pdf' }) };
}
