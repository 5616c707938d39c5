/** A text for administrators: the request's situation, which can be empty, and the step that it needs next, if any. */
export type Guidance = readonly [situation: string, step?: string];

/** Leaves out the step for administrators without the permission "Manage requests", because they aren't allowed to take it. */
export function formatGuidance([situation, step]: Guidance, mayManage: boolean): string {
  return [situation, mayManage && step].filter(Boolean).join(' ');
}
