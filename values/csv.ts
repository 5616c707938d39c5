export type CsvValue = string | number | boolean | null | undefined;

/** One line for each row, without a line feed after the last. */
export function toCsv(rows: readonly (readonly CsvValue[])[]): string {
  return rows.map((row) => row.map(escapeCsvValue).join(',')).join('\n');
}

function escapeCsvValue(value: CsvValue): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No';
  if (typeof value !== 'string') return String(value ?? '');
  // Other people may have typed these texts, and a spreadsheet would run one that begins like a formula.
  const text = /^\s*[=+\-@]/.test(value) ? `'${value}` : value;
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
