import type { InvoiceStatus, PaymentStatus, PoStatus } from '@/services/commercial/billing/projectBilling';

export const PO_STATUSES: Record<PoStatus, string> = {
  not_requested: 'Not requested',
  requested: 'Requested',
  submitted: 'Submitted',
  confirmed: 'Confirmed',
};

export const INVOICE_STATUSES: Record<InvoiceStatus, string> = {
  not_sent: 'Not sent',
  sent: 'Sent',
  paid: 'Paid',
};

export const PAYMENT_STATUSES: Record<PaymentStatus, string> = {
  not_due: 'Not due',
  pending: 'Pending',
  paid: 'Paid',
};
