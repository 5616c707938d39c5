export type BillingEvent =
  | 'purchase_order_requested'
  | 'purchase_order_confirmed'
  | 'invoice_ready'
  | 'invoice_updated'
  | 'payment_confirmed';

interface BillingText {
  title: string;
  body: string;
  /** Followed by "for" and the project's title. */
  emailSubject: string;
  /** The body when absent. */
  emailBody?: string;
}

/** What clients are told about a project's billing. Nothing here writes: the demo data uses the same texts. */
export const BILLING_TEXTS: Record<BillingEvent, BillingText> = {
  purchase_order_requested: {
    title: 'Action Needed: Submit PO',
    body: 'Tavrel has requested your company’s Purchase Order for this project.',
    emailSubject: 'Purchase Order Requested',
    emailBody:
      'Tavrel has requested your company’s Purchase Order for this project. Please log in to submit the Purchase Order.',
  },
  purchase_order_confirmed: {
    title: 'Purchase Order Confirmed',
    body: 'Tavrel has confirmed the Purchase Order for this project.',
    emailSubject: 'Purchase Order Confirmed',
  },
  invoice_ready: {
    title: 'Invoice Ready',
    body: 'Your invoice is ready for review.',
    emailSubject: 'Invoice Ready',
    emailBody: 'Your invoice is ready for review and payment processing.',
  },
  invoice_updated: {
    title: 'Invoice Updated',
    body: 'Tavrel updated the invoice for this project.',
    emailSubject: 'Invoice Updated',
    emailBody: 'Tavrel has updated the invoice for this project. Please log in to review the latest invoice.',
  },
  payment_confirmed: {
    title: 'Payment Confirmed',
    body: 'Payment has been recorded for this project.',
    emailSubject: 'Payment Confirmed',
  },
};
