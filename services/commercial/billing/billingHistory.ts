import { createEntryId } from '@/values/entryIds';
import {
  type Loosely,
  readFields,
  readOneOf,
  readRecordShape,
  readStoredEntries,
  type RecordOf,
} from '@/values/recordShape';
import { readMoment } from '@/values/storedTimes';
import { normalizeText, textOrNull } from '@/values/text';

// Each step of a project's billing is written down twice: in words that every member of the client's company may read,
// and with its numbers and files where only those with commercial access look.

const BILLING_HISTORY_TYPES = [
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

const WORDS = {
  description: textOrNull,
  actorId: textOrNull,
  actorName: textOrNull,
  /** "admin" on every entry that is written. */
  actorRole: textOrNull,
  /** Where billing stands after the step: "awaiting_po", "invoice_ready" and so on. */
  statusAfterAction: textOrNull,
};

const DETAILS = {
  poNumber: textOrNull,
  invoiceNumber: textOrNull,
  paymentReference: textOrNull,
  fileName: textOrNull,
  fileUrl: textOrNull,
  fileStoragePath: textOrNull,
  previousFileName: textOrNull,
  note: textOrNull,
};

export interface BillingSafeHistoryEntry extends RecordOf<typeof WORDS> {
  id: string;
  type: BillingHistoryType;
  title: string;
  /** Time of the device. */
  createdAt: Date | null;
}

export type BillingDetails = RecordOf<typeof DETAILS>;
export type BillingCommercialHistoryEntry = BillingSafeHistoryEntry & BillingDetails;

type NewEntry<Entry> = Loosely<Omit<Entry, 'id' | 'type'>> & { type: BillingHistoryType; id?: string };

/** The moment of any stored time. A day that is written YYYY-MM-DD begins at midnight UTC, wherever the device is. */
export function readBillingTime(value: unknown): Date | null {
  return readMoment(value, (text) => (/^\d{4}-\d{2}-\d{2}/.test(text) ? new Date(text) : null));
}

/** The same in milliseconds; 0 without a time. */
export function toMillis(value: unknown): number {
  return readBillingTime(value)?.getTime() ?? 0;
}

export function buildBillingSafeHistoryEntry(
  entry: NewEntry<BillingSafeHistoryEntry>,
): BillingSafeHistoryEntry {
  const createdAt = readBillingTime(entry.createdAt) ?? new Date();
  const id = entry.id ?? createEntryId(entry.type, createdAt.getTime());
  return { ...readWords(entry.type, entry), id, createdAt };
}

export function buildBillingCommercialHistoryEntry(
  entry: NewEntry<BillingCommercialHistoryEntry>,
): BillingCommercialHistoryEntry {
  return { ...buildBillingSafeHistoryEntry(entry), ...readRecordShape(DETAILS, entry) };
}

/**
 * The history of a project's summary with one more step. Give it the stored one: one that was read is cut short. The entry
 * takes the place of the replaced one, if that is of its type.
 */
export function appendSafeBillingHistory(
  summary: { history?: unknown } | null | undefined,
  entry: BillingSafeHistoryEntry,
  replacedId?: string,
): unknown[] {
  return append(summary?.history, entry, replacedId);
}

/** The same for the protected record. */
export function appendCommercialBillingHistory(
  record: { history?: unknown } | null | undefined,
  entry: BillingCommercialHistoryEntry,
  replacedId?: string,
): unknown[] {
  return append(record?.history, entry, replacedId);
}

/** Ordered by time. Entries of types that this app doesn't know are kept. */
function append(history: unknown, entry: BillingSafeHistoryEntry, replacedId = ''): unknown[] {
  const stored: unknown[] = Array.isArray(history) ? history : [];
  const timeOf = (step: unknown) => toMillis(readFields(step).createdAt);
  function isReplaced(step: unknown) {
    const { id, type } = readFields(step);
    return type === entry.type && replacedId !== '' && id === replacedId;
  }
  return [...stored.filter((step) => !isReplaced(step)), entry].sort(
    (one, other) => timeOf(one) - timeOf(other),
  );
}

export function readSafeHistory(value: unknown): BillingSafeHistoryEntry[] {
  return readHistory(value, (entry) => entry);
}

export function readCommercialHistory(value: unknown): BillingCommercialHistoryEntry[] {
  return readHistory(value, (entry, stored) => ({ ...entry, ...readRecordShape(DETAILS, stored) }));
}

/** Without the entries of a type that this app doesn't know. */
function readHistory<Entry>(
  value: unknown,
  complete: (entry: BillingSafeHistoryEntry, stored: object) => Entry,
): Entry[] {
  return readStoredEntries(value).flatMap((stored: Loosely<BillingSafeHistoryEntry>) => {
    const type = readOneOf(BILLING_HISTORY_TYPES)(stored.type);
    if (!type) return [];
    const createdAt = readBillingTime(stored.createdAt);
    const id = normalizeText(stored.id) || `${type}-${createdAt?.getTime() ?? Date.now()}`;
    return complete({ ...readWords(type, stored), id, createdAt }, stored);
  });
}

function readWords(type: BillingHistoryType, entry: Loosely<BillingSafeHistoryEntry>) {
  const title = normalizeText(entry.title) || type.replaceAll('_', ' ');
  return { type, title, ...readRecordShape(WORDS, entry) };
}
