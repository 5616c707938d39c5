/** Warns that deleting activities also removes their approved reports from the client's files. */
export function describeLostReports(count: number): string {
  if (count === 0) return '';
  const reports = count === 1 ? 'The approved report' : `The ${count} approved reports`;
  return ` ${reports} will also disappear from the client's files.`;
}
