import {
  findSendRefusal,
  getSentNotice,
  getUnavailableTitle,
} from '@/screens/admin/request-details/sending/sendTexts';
import type { Workspace } from '@/screens/admin/request-details/state/useWorkspace';
import { sendQuotationDraft } from '@/services/commercial/quotations/sendQuotationDraft';
import { RequestChangedError } from '@/services/commercial/requests/changeStoredRequest';
import { messageOf } from '@/session/errors';

/** Saves unsaved entries and sends the quotation as it was shown when the button was pressed. */
export function handleSendQuotation(workspace: Workspace): Promise<void> {
  const { request, flags, quotation, showWorkspaceNotice } = workspace;

  async function send() {
    const refusal = findSendRefusal(flags);
    if (refusal) return showWorkspaceNotice('warning', ...refusal);
    const isSaved = await workspace.ensureDraftSaved(
      'Could not save the latest quotation details. Please try again before sending the quotation.',
    );
    if (!isSaved) return undefined;
    const { title, draft, document, quotationAlreadySent: isResend } = flags;
    await sendQuotationDraft({ request, title, draft, document, isResend });
    workspace.lockAgain();
    await workspace.reload();
    if (!flags.locked) quotation.settle(quotation.touched);
    workspace.clientEditing.forget();
    return showWorkspaceNotice('success', ...getSentNotice(flags));
  }

  async function report(error: unknown) {
    if (error instanceof RequestChangedError) {
      showWorkspaceNotice('warning', getUnavailableTitle(flags), error.message);
      await workspace.reload();
    } else {
      console.warn('Send quotation error:', error);
      showWorkspaceNotice('danger', 'Send failed', messageOf(error, 'Failed to send quotation.'));
    }
  }

  return workspace.action.run('send', send, report);
}
