/** Without this mark, spreadsheet programs don't read the file as UTF-8. */
const BYTE_ORDER_MARK = '\uFEFF';
/** Delays revoking the file's URL, because the browser may ask where to save the file before it reads the content. */
const REVOKE_DELAY_MS = 60_000;

export function saveCsv(fileName: string, text: string): boolean {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([BYTE_ORDER_MARK, text], { type: 'text/csv;charset=utf-8' }));
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), REVOKE_DELAY_MS);
  return true;
}
