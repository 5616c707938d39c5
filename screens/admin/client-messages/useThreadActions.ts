import { useAdminAuthor } from '@/screens/admin/shared/messages/useAdminAuthor';
import { sendReply } from '@/screens/shared/client-threads/sendReply';
import type { ClientAdminMessage } from '@/services/work/messages/clientThreadRecord';
import {
  deleteClientAdminMessage,
  resolveClientAdminMessage,
} from '@/services/work/messages/clientThreadSteps';
import { messageOf } from '@/session/errors';
import { confirmAction } from '@/shell/dialogs';
import { notifyFailure } from '@/shell/notifyFailure';
import { useReplyDraft } from '@/ui/chat/useReplyDraft';
import type { Loaded } from '@/ui/loading/useLoad';
import { useAction } from '@/ui/useAction';

export type ThreadActions = ReturnType<typeof useThreadActions>;

/** What an administrator can do with clients' threads. The draft reply belongs to the selected thread. */
export function useThreadActions({ reload, change }: Loaded<ClientAdminMessage[]>, selectedId: string) {
  const admin = useAdminAuthor();
  const draft = useReplyDraft(selectedId);

  async function handleReply(thread: ClientAdminMessage) {
    const { clientId, companyId } = thread;
    const author = { authorUid: admin.uid, authorRole: 'admin', authorName: admin.name } as const;
    const isSent = await draft.send(
      (reply) => sendReply(thread, reply, { ...author, clientId, companyId }),
      (error) =>
        notifyFailure(
          error,
          'Reply failed',
          messageOf(error, 'Could not send this reply.'),
          'Admin client reply error:',
        ),
    );
    if (isSent) await reload();
    return isSent;
  }

  const resolving = useAction(
    async (id: string) => {
      await resolveClientAdminMessage(id, admin.uid);
      await reload();
    },
    (error) =>
      notifyFailure(
        error,
        'Resolve failed',
        'Could not mark this message as resolved.',
        'Resolve admin client message error:',
      ),
  );

  async function handleDelete(id: string) {
    const isSure = await confirmAction({
      title: 'Delete client message',
      message: 'Remove this client message thread from the admin inbox?',
      confirmText: 'Delete',
      destructive: true,
    });
    if (!isSure) return;
    await deleteClientAdminMessage(id).then(
      () => change((threads) => threads.filter((thread) => thread.id !== id)),
      (error: unknown) =>
        notifyFailure(
          error,
          'Delete failed',
          'Could not delete this message.',
          'Delete client message error:',
        ),
    );
  }

  return { draft, handleReply, resolving: resolving.running, handleResolve: resolving.run, handleDelete };
}
