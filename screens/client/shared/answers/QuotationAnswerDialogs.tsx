import { AdminSecureActionModal } from '@/screens/admin/shared/actions/AdminSecureActionModal';
import { ApprovalNoteSheet } from '@/screens/client/shared/answers/ApprovalNoteSheet';
import { ReasonSheet } from '@/screens/client/shared/answers/ReasonSheet';
import type {
  QuotationRejection,
  useQuotationAnswer,
} from '@/screens/client/shared/answers/useQuotationAnswer';
import { reauthenticateCurrentUser } from '@/session/reauthenticate';

const REJECTIONS: Record<QuotationRejection, { title: string; message: string; confirmLabel: string }> = {
  revision_requested: {
    title: 'Ask for quote changes',
    message: 'Tell Tavrel what should change before you can approve this quote.',
    confirmLabel: 'Send Change Request',
  },
  declined: {
    title: 'Decline quote',
    message: 'Tell Tavrel why this quote is being declined.',
    confirmLabel: 'Decline Quote',
  },
};

type QuotationAnswerDialogsProps = ReturnType<typeof useQuotationAnswer>['dialogs'];

/**
 * The dialogs for answering a quotation. An approval needs a password, and can be followed by a note. Any other answer needs a
 * reason.
 */
export function QuotationAnswerDialogs({
  dialog,
  answer,
  wording,
  isRunning,
  close,
  ...flow
}: QuotationAnswerDialogsProps) {
  const rejection = answer === 'approved' ? 'declined' : answer;
  return (
    <>
      <AdminSecureActionModal
        {...wording.approval}
        visible={dialog === 'password'}
        passwordLabel="Account password"
        reauthenticate={reauthenticateCurrentUser}
        processing={isRunning}
        onCancel={close}
        onConfirm={flow.save}
      />
      <ReasonSheet
        {...REJECTIONS[rejection]}
        visible={dialog === 'reason'}
        example={wording.examples[rejection]}
        destructive={rejection === 'declined'}
        running={isRunning}
        reason={flow.reason}
        onChangeReason={flow.setReason}
        onClose={close}
        onConfirm={() => void flow.save()}
      />
      <ApprovalNoteSheet
        visible={dialog === 'note'}
        running={isRunning}
        note={flow.note}
        onChangeNote={flow.setNote}
        onSkip={flow.skipNote}
        onClose={close}
        onSend={flow.sendNote}
      />
    </>
  );
}
