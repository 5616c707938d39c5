export type CsvValue = string | number | boolean | null | undefined;

/** Formats rows as CSV, without a line feed after the last one. */
export function toCsv(rows: readonly (readonly CsvValue[])[]): string {
  return rows.map((row) => row.map(escapeCsvValue).join(',')).join('\n');
}

function escapeCsvValue(value: CsvValue): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No';
  if (typeof value !== 'string') return String(value ?? '');
  // Users can type text that begins like a formula, and a spreadsheet would run it. The apostrophe prevents that.
  const text = /^\s*[=+\-@]/.test(value) ? `'${value}` : value;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
