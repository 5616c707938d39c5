import { useRef, useState } from 'react';
import type { AttachmentDraft } from '@/session/files/attachments';
import { drawId } from '@/session/writes';

interface Entries {
  text: string;
  files: AttachmentDraft[];
}

/** What is sent of a draft. */
export interface Reply extends Entries {
  /** The same for a second try, and another once the draft has changed: name the entry with it. */
  id: string;
}

export interface ReplyDraft extends Entries {
  change: (changed: Partial<Entries>) => void;
  /** There is text or a file. */
  isFilled: boolean;
  sending: boolean;
  /** The draft of some thread would be lost with the screen: for `useUnsavedEntries`. */
  unsaved: boolean;
  /** Empties the draft that it sent once `deliver` has succeeded, and answers whether it has. */
  send: (deliver: (reply: Reply) => Promise<unknown>, onError: (error: unknown) => void) => Promise<boolean>;
}

const EMPTY: Reply = { id: '', text: '', files: [] };

/** The reply that is being written to a thread. Each thread has its own, which waits while another one is open. */
export function useReplyDraft(threadId: string, drawEntryId = drawId): ReplyDraft {
  const [drafts, setDrafts] = useState<Record<string, Reply>>({});
  const [sendingIds, setSendingIds] = useState<string[]>([]);
  // Two presses can come before the next drawing.
  const underWay = useRef(new Set<string>());
  const key = `thread:${threadId}`;
  const draft = drafts[key] ?? EMPTY;

  function change(changed: Partial<Entries>) {
    const id = drawEntryId();
    setDrafts((all) => ({ ...all, [key]: { ...(all[key] ?? EMPTY), ...changed, id } }));
  }

  const send: ReplyDraft['send'] = async (deliver, onError) => {
    if (!isFilled(draft) || underWay.current.has(key)) return false;
    underWay.current.add(key);
    setSendingIds([...underWay.current]);
    const isSent = await deliver({ ...draft, text: draft.text.trim() || 'Attached file(s).' }).then(
      () => true,
      (error: unknown) => {
        onError(error);
        return false;
      },
    );
    if (isSent) setDrafts((all) => ({ ...all, [key]: EMPTY }));
    underWay.current.delete(key);
    setSendingIds([...underWay.current]);
    return isSent;
  };

  return {
    text: draft.text,
    files: draft.files,
    change,
    isFilled: isFilled(draft),
    sending: sendingIds.includes(key),
    unsaved: Object.values(drafts).some(isFilled),
    send,
  };
}

function isFilled({ text, files }: Entries): boolean {
  return text.trim() !== '' || files.length > 0;
}
