import { normalizeText, textOrNull } from '@/session/text';
import {
  readOneOf,
  readRecordShape,
  readTime,
  type Loosely,
  type RecordOf,
} from '@/services/work/recordShape';

// How a project's billing stands, without any amount: this part every member of the client's company may read.

export type PoStatus = 'not_requested' | 'requested' | 'submitted' | 'confirmed';
export type InvoiceStatus = 'not_sent' | 'sent' | 'paid';
export type PaymentStatus = 'not_due' | 'pending' | 'paid';
export type InvoiceTiming = 'anytime' | 'after_completion' | 'after_po' | 'custom';
export type PaymentTerms = 'due_on_receipt' | '7_days' | '14_days' | '30_days' | 'custom';

export const BILLING_HISTORY_TYPES = [
  'po_requested',
  'po_submitted',
  'po_confirmed',
  'po_rejected',
  'invoice_sent',
  'invoice_updated',
  'payment_marked_received',
  'po_reminder_sent',
  'payment_reminder_sent',
  'overdue_payment_reminder_sent',
  'billing_preferences_updated',
  'billing_note',
] as const;

export type BillingHistoryType = (typeof BILLING_HISTORY_TYPES)[number];

/** One billing step, in words that a client may read. */
export interface BillingSafeHistoryEntry {
  id: string;
  type: BillingHistoryType;
  title: string;
  description: string | null;
  actorId: string | null;
  actorName: string | null;
  /** "admin" on every entry that is written. */
  actorRole: string | null;
  /** Time of the device. */
  createdAt: Date | null;
  /** Where billing stands after the step: "awaiting_po", "invoice_ready" and so on. */
  statusAfterAction: string | null;
}

const MOST_ENTRIES_READ = 200;

const BILLING_SUMMARY = {
  enabled: (value: unknown) => value !== false,
  poStatus: readChoice<PoStatus>('not_requested', 'requested', 'submitted', 'confirmed'),
  poRequestedAt: readTime,
  poRequestedBy: textOrNull,
  /** The admin's note with the request, or why a purchase order was rejected. */
  poRequestMessage: textOrNull,
  invoiceStatus: readChoice<InvoiceStatus>('not_sent', 'sent', 'paid'),
  invoiceSentAt: readTime,
  invoiceSentBy: textOrNull,
  paymentStatus: readChoice<PaymentStatus>('not_due', 'pending', 'paid'),
  paymentReceivedAt: readTime,
  paymentMarkedBy: textOrNull,
  lastBillingActionAt: readTime,
  lastBillingActionBy: textOrNull,
  /** The first 200 entries. Never write this list back: append to the stored one. */
  history: readBillingHistory,
};

/** The map `billing` of a project. */
export type ProjectBillingSummary = RecordOf<typeof BILLING_SUMMARY>;

const BILLING_PREFERENCES = {
  poRequiredBeforeInvoice: (value: unknown) => value === true,
  invoiceTiming: readChoice<InvoiceTiming>('anytime', 'after_completion', 'after_po', 'custom'),
  paymentTerms: readChoice<PaymentTerms>('due_on_receipt', '7_days', '14_days', '30_days', 'custom'),
  customPaymentTerms: textOrNull,
  updatedAt: readTime,
  updatedBy: textOrNull,
};

/** The map `billingPreferences` of a project. */
export type ProjectBillingPreferences = RecordOf<typeof BILLING_PREFERENCES>;

export function normalizeProjectBillingSummary(
  stored: Loosely<ProjectBillingSummary> | null | undefined,
): ProjectBillingSummary {
  return readRecordShape(BILLING_SUMMARY, stored ?? {});
}

export function normalizeProjectBillingPreferences(
  stored: Loosely<ProjectBillingPreferences> | null | undefined,
): ProjectBillingPreferences {
  return readRecordShape(BILLING_PREFERENCES, stored ?? {});
}

function readBillingHistory(value: unknown): BillingSafeHistoryEntry[] {
  if (!Array.isArray(value)) return [];
  return value.slice(0, MOST_ENTRIES_READ).flatMap((stored: Loosely<BillingSafeHistoryEntry> | null) => {
    const type = readOneOf(BILLING_HISTORY_TYPES)(stored?.type);
    if (!type) return [];
    const createdAt = readTime(stored?.createdAt);
    return {
      id: normalizeText(stored?.id) || `${type}-${createdAt?.getTime() ?? Date.now()}`,
      type,
      title: normalizeText(stored?.title) || type.replaceAll('_', ' '),
      description: textOrNull(stored?.description),
      actorId: textOrNull(stored?.actorId),
      actorName: textOrNull(stored?.actorName),
      actorRole: textOrNull(stored?.actorRole),
      createdAt,
      statusAfterAction: textOrNull(stored?.statusAfterAction),
    };
  });
}

/** The stored choice; the first one for everything else. */
function readChoice<Choice extends string>(usual: Choice, ...others: Choice[]) {
  const read = readOneOf([usual, ...others]);
  return (value: unknown): Choice => read(value) ?? usual;
}
