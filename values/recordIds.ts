/** What would lead to another place in a path of records or files, and the names that the database keeps for itself. */
const NO_ID = /\/|^\.{1,2}$|^__.*__$/;

/** An id from outside, from an address or a stored field, that may go into a path. Empty when it can't be one. */
export function toRecordId(value: unknown): string {
  const id = typeof value === 'string' ? value.trim() : '';
  return NO_ID.test(id) ? '' : id;
}
