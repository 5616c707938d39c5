/** The texts of an audit event, and how long each can be: the trail is never cleared, so the backend takes no more. */
export const AUDIT_TEXT_LENGTHS = new Map(
  Object.entries({
    actorUid: 128,
    actorRole: 20,
    actorName: 200,
    actorEmail: 320,
    companyId: 128,
    companyName: 200,
    clientId: 128,
    clientName: 200,
    actionType: 100,
    actionLabel: 200,
    entityType: 100,
    entityId: 300,
    entityLabel: 300,
    route: 500,
    summary: 2000,
  }),
);

/** Names and notes are typed by people, and can be of any length. */
export function cutOverlongTexts(event: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(event).map(([field, value]) => [field, cut(value, AUDIT_TEXT_LENGTHS.get(field))]),
  );
}

function cut(value: unknown, length = Infinity) {
  if (typeof value !== 'string' || value.length <= length) return value;
  // Half an emoji is no text that can be stored.
  return `${value.slice(0, length - 1).replace(/[\uD800-\uDBFF]$/, '')}…`;
}
