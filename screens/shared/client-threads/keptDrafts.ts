import { createDrafts, type Drafts } from '@/ui/chat/useReplyDraft';

const byPerson = new Map<string, Drafts>();

/** This person's half-written replies. They outlive the page: a menu leads away from it, and later back to it. */
export function getKeptDrafts(uid: string): Drafts {
  const kept = byPerson.get(uid) ?? createDrafts();
  byPerson.set(uid, kept);
  return kept;
}
