/**
 * Joins two parts of a text for administrators: the request's situation, which can be empty, and the step that it needs next. Without
 * the permission "Manage requests" (`mayManage`), they can't take the step, so the text leaves it out.
 */
export function withStep({ mayManage }: { mayManage: boolean }, situation: string, step: string): string {
  return mayManage ? `${situation} ${step}`.trim() : situation;
}
