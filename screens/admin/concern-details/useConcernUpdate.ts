import type { ConcernDetails } from '@/screens/admin/concern-details/concernDetailsData';
import { useResponseFiles } from '@/screens/shared/concerns/useResponseFiles';
import { type ClientConcern, normalizeConcernStatus } from '@/services/work/concerns/concernRecord';
import { updateConcernAsAdmin } from '@/services/work/concerns/concerns';
import { useAdminAccess } from '@/session/access/AdminAccessProvider';
import { notifyAlert } from '@/shell/dialogs';
import { notifyFailure } from '@/shell/notifyFailure';
import { useFollowedText } from '@/ui/forms/useFollowedText';
import type { Loaded } from '@/ui/loading/useLoad';
import { useAction } from '@/ui/useAction';

export type ConcernUpdate = ReturnType<typeof useConcernUpdate>;

/** The status, the answer and the files that an administrator is about to save. */
export function useConcernUpdate(concern: ClientConcern, load: Loaded<ConcernDetails | null>) {
  const mayManage = useAdminAccess().hasPermission('concerns_manage');
  const status = useFollowedText(concern.status || 'open');
  const response = useFollowedText(concern.adminResponse);
  const files = useResponseFiles(concern);
  const hasChanges = status.isChanged || response.isChanged;
  const entries = { status: normalizeConcernStatus(status.value), adminResponse: response.value.trim() };

  const saving = useAction(
    async () => {
      const attachments = await files.upload('admin', 'general');
      await updateConcernAsAdmin({ concernId: concern.id, concern, attachments, ...entries });
      notifyAlert('Success', 'Concern updated and client notified.');
      files.setDrafts([]);
      await load.change((shown) => ({ ...shown, concern: { ...shown.concern, ...entries } }));
      status.reset();
      response.reset();
    },
    async (error) => {
      notifyFailure(error, 'Error', 'Failed to save concern update.', 'Save concern update error:');
      // The update may have been stored although the answer was lost. Then it mustn't be offered for saving again.
      await load.reload();
    },
  );

  return {
    mayManage,
    status,
    response,
    files,
    /** Files without an answer or a new status don't count as a change. */
    hasChanges,
    saving: saving.running,
    save: () => void saving.run(),
  };
}
