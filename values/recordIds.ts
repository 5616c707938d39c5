/** Texts that would change the path of a record or file, and names that the database reserves. */
const NO_ID = /\/|^\.{1,2}$|^__.*__$/;

/** Checks an id from an address or a stored field before it goes into a path. Empty when it can't be an id. */
export function toRecordId(value: unknown): string {
  const id = typeof value === 'string' ? value.trim() : '';
  return NO_ID.test(id) ? '' : id;
}
