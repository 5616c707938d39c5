/**
 * Returns a warning for the confirmation dialog of a deletion. Clients can open an approved report only through its activity, so
 * they would lose access to it.
 */
export function describeLostReports(count: number): string {
  if (count === 0) return '';
  const reports = count === 1 ? 'The approved report' : `The ${count} approved reports`;
  return ` ${reports} will also disappear from the client's files.`;
}
