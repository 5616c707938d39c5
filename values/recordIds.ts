/** Matches strings that would change the path of a record or file, and names that the database reserves. */
const NO_ID = /\/|^\.{1,2}$|^__.*__$/;

/** Reads an id from a URL or a stored field. Returns an empty string if the value isn't safe to use in a path. */
export function toRecordId(value: unknown): string {
  const id = typeof value === 'string' ? value.trim() : '';
  return NO_ID.test(id) ? '' : id;
}
