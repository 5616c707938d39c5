import { messageOf } from '@/records/errors';
import type { AttachmentDraft } from '@/records/files/attachments';
import type { ConcernDetails } from '@/screens/admin/concern-details/concernDetailsData';
import { useResponseFiles } from '@/screens/shared/concerns/useResponseFiles';
import { type ClientConcern, normalizeConcernStatus } from '@/services/work/concerns/concernRecord';
import { type AdminConcernUpdate, updateConcernAsAdmin } from '@/services/work/concerns/concerns';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { useUnsavedEntries } from '@/ui/forms/unsavedEntries';
import { useEdits } from '@/ui/forms/useEdits';
import { useFollowedText } from '@/ui/forms/useFollowedText';
import type { Loaded } from '@/ui/loading/useLoad';
import { useSending } from '@/ui/useSending';
import { toMillis } from '@/values/storedTimes';

export type ConcernUpdate = ReturnType<typeof useConcernUpdate>;

/** The status, the answer and the files that an administrator is about to save. */
export function useConcernUpdate(concern: ClientConcern, load: Loaded<ConcernDetails | null>) {
  const mayManage = useAdminAccess().hasPermission('concerns_manage');
  const status = useFollowedText(concern.status || 'open');
  const response = useFollowedText(concern.adminResponse);
  const files = useResponseFiles(concern);
  const edits = useEdits<Pick<AdminConcernUpdate, 'status' | 'adminResponse'>>();
  const hasChanges = status.isChanged || response.isChanged;
  // What isn't changed here may have been changed by a colleague, or by the client's answer.
  const changed = {
    ...(status.isChanged && { status: normalizeConcernStatus(status.value) }),
    ...(response.isChanged && { adminResponse: response.value.trim() }),
  };

  const saving = useSending(
    // The same words are another update once the page shows the concern as it is after them.
    async (
      { update }: { update: typeof changed; drafts: AttachmentDraft[]; shownAt: number },
      { id: responseId },
    ) => {
      const attachments = await files.upload('admin', 'general');
      const about = { concernId: concern.id, responseId, concern, attachments };
      // The service has what the page shows from the concern itself.
      await edits.send({}, update, (known) => updateConcernAsAdmin({ ...about, ...update, known }));
      edits.forget();
      notifyAlert('Success', 'Concern updated and client notified.');
      files.setDrafts([]);
      await load.change((shown) => ({ ...shown, concern: { ...shown.concern, ...update } }));
      status.reset();
      response.reset();
    },
    async (error) => {
      const text = messageOf(error, 'Failed to save concern update.');
      notifyFailure(error, 'Error', text, 'Save concern update error:');
      // Somebody else may have changed the concern. Or the update is stored, and only the answer was lost: then it mustn't
      // be offered for saving again.
      await load.reload();
    },
  );

  useUnsavedEntries(hasChanges || files.drafts.length > 0, saving.running);

  return {
    mayManage,
    status,
    response,
    files,
    /** Files without an answer or a new status don't count as a change. */
    hasChanges,
    saving: saving.running,
    save: () =>
      void saving.run({ update: changed, drafts: files.drafts, shownAt: toMillis(concern.lastUpdatedAt) }),
  };
}
