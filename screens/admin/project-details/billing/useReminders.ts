import type { BillingContext } from '@/screens/admin/project-details/billing/billingData';
import { useSecureAction } from '@/screens/admin/shared/actions/useSecureAction';
import { prepareBillingReminder } from '@/services/commercial/billing/billingActions';
import type { BillingReminderType } from '@/services/work/notices/projectNotices';
import { notifyAlert } from '@/shell/dialogs';

const REMINDERS: Record<BillingReminderType, { label: string; article: string; name: string }> = {
  po_reminder_sent: { label: 'Send PO Reminder', article: 'a', name: 'Purchase Order reminder' },
  payment_reminder_sent: { label: 'Send Payment Reminder', article: 'a', name: 'payment reminder' },
  overdue_payment_reminder_sent: {
    label: 'Send Overdue Reminder',
    article: 'an',
    name: 'overdue payment reminder',
  },
};

export function useReminders({ bill, billing, reload }: BillingContext) {
  const secure = useSecureAction();

  function send(type: BillingReminderType) {
    if (!bill.project.companyId) {
      notifyAlert(
        'Billing unavailable',
        'This project is missing the billing recipient details needed for reminders.',
      );
      return;
    }
    const { label, article, name } = REMINDERS[type];
    const invoiceNumber = type === 'po_reminder_sent' ? null : (billing.record?.invoiceNumber ?? null);
    const remind = prepareBillingReminder(bill, type, invoiceNumber);
    secure.ask({
      title: `${label}?`,
      message: `This will send ${article} ${name} to the client’s approved billing recipients.`,
      confirmLabel: label,
      onConfirm: () => remind().then(reload),
      done: ['Reminder Sent', `The ${name} has been queued.`],
    });
  }

  return { send, dialog: secure.dialog };
}
