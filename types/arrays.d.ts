// What stands in a stored list is unknown until a reader of `values/recordShape.ts` has read it. The library's own words
// for it are "any", which lets a map through as a text.
interface ArrayConstructor {
  isArray(value: unknown): value is unknown[];
}
