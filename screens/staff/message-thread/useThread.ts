import { useRef } from 'react';
import { loadThread, sendReply } from '@/screens/staff/message-thread/threadData';
import { useStaffMember } from '@/screens/staff/shared/member/useStaffMember';
import { isThreadClosed } from '@/services/staff/threads/threadStatus';
import { messageOf } from '@/session/errors';
import { notifyFailure } from '@/shell/notifyFailure';
import type { ConversationHandle } from '@/ui/chat/Conversation';
import { useReplyDraft } from '@/ui/chat/useReplyDraft';
import { loadAgain, useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRecordId, useRouteParam } from '@/ui/navigation/useRouteParam';
import { drawTimedId } from '@/values/entryIds';

export const THREAD_NOT_LOADED = 'Could not load this thread.';

/** The thread that the address names, and the reply that is being written to it. */
export function useThread(onReplied: () => unknown) {
  const { uid, fullName, displayName } = useStaffMember();
  const id = useRecordId('id');
  const relatedIds = useRouteParam('relatedIds');
  const key = ['staff-thread', uid, id, relatedIds];
  const loaded = useLoad(key, () => loadThread(id, relatedIds), { enabled: uid !== '' && id !== '' });
  const load = { ...loaded, error: loaded.error ?? loaded.data?.mergeError ?? null };
  // An incomplete conversation is reported like one that couldn't be loaded.
  const whole = load.data?.mergeError ? undefined : load.data;
  useLoadFailure({ ...load, data: whole }, 'Staff message thread load error:', ['Error', THREAD_NOT_LOADED]);

  const conversation = useRef<ConversationHandle>(null);
  const draft = useReplyDraft(id, drawTimedId);

  async function send() {
    const isSent = await draft.send(
      async (reply) => {
        await sendReply({ staffId: uid, staffName: fullName || displayName }, id, reply);
        await loadAgain(key);
      },
      (error) =>
        notifyFailure(error, 'Error', messageOf(error, 'Could not send your reply.'), 'Staff reply error:'),
    );
    if (!isSent) return;
    conversation.current?.stickToEnd();
    onReplied();
  }

  const thread = load.data?.thread;
  return {
    id,
    load,
    thread,
    conversation,
    unsaved: draft.unsaved,
    /** The props of the `ReplyBox`; null while no reply can be sent. */
    replyBox:
      thread && !isThreadClosed(thread)
        ? {
            draft,
            placeholder: 'Write a reply...',
            onSend: () => void send(),
            onFocus: () => conversation.current?.stickToEnd(true),
          }
        : null,
  };
}
