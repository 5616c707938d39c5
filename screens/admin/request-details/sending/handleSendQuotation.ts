import { messageOf } from '@/records/errors';
import {
  findSendRefusal,
  getSentNotice,
  getUnavailableTitle,
} from '@/screens/admin/request-details/sending/sendTexts';
import type { Workspace } from '@/screens/admin/request-details/state/useWorkspace';
import { tidyTerms } from '@/services/commercial/quotations/requestTerms';
import { sendQuotationDraft } from '@/services/commercial/quotations/sendQuotationDraft';
import { validateRecurringPlan } from '@/services/commercial/renewals/planEntries';
import { RequestChangedError } from '@/services/commercial/requests/changeStoredRequest';

/** Sends the quotation as it was shown when the button was pressed. What wasn't saved yet is stored with it. */
export function handleSendQuotation(workspace: Workspace): Promise<void> {
  const { request, flags, plan, quotation, planEdits, showWorkspaceNotice } = workspace;

  async function send() {
    const hasNewPlan = Object.keys(planEdits.touched).length > 0;
    const refusal = findSendRefusal(flags) ?? (hasNewPlan ? validateRecurringPlan(plan) : null);
    if (refusal) return showWorkspaceNotice('warning', ...refusal);
    const { title, draft, document } = flags;
    const sending = { request, title, draft, document, plan: planEdits.touched };
    const sent = { ...tidyTerms(request, quotation.touched), ...planEdits.touched };
    await workspace.store(sent, (known) =>
      // After another version the same terms are a new one.
      workspace.presses.send([draft, document?.id, sending.plan, request.quotationSendCount], (press) =>
        sendQuotationDraft({ ...sending, known, press }),
      ),
    );
    workspace.lockAgain();
    await workspace.reload();
    if (!flags.locked) quotation.settle(quotation.touched);
    planEdits.settle(planEdits.touched);
    workspace.clientEditing.forget();
    return showWorkspaceNotice('success', ...getSentNotice(flags));
  }

  async function report(error: unknown) {
    if (error instanceof RequestChangedError) {
      showWorkspaceNotice('warning', getUnavailableTitle(flags), error.message);
    } else {
      console.warn('Send quotation error:', error);
      showWorkspaceNotice('danger', 'Send failed', messageOf(error, 'Failed to send quotation.'));
    }
    await workspace.reload();
  }

  return workspace.action.run('send', send, report);
}
