// Makes `Array.isArray` narrow a value to `unknown[]` instead of `any[]`. With `any[]`, TypeScript wouldn't check how the items are
// used. Read the items of stored lists with the functions in `values/recordShape.ts`.
interface ArrayConstructor {
  isArray(value: unknown): value is unknown[];
}
