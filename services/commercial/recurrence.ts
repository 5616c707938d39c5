import { normalizeText, textOrNull } from '@/session/text';
import { readTime, type Loosely, type RecordOf } from '@/services/work/recordShape';

// A repeat service is renewed cycle after cycle. Its plan lies flat on the first request and on the project made from it.

export type RecurrenceFrequency = 'weekly' | 'monthly' | 'quarterly' | 'biannual' | 'yearly' | 'custom';
export type RecurrenceEndMode = 'none' | 'date' | 'cycles';
export type RecurrenceApprovalMode = 'manual_each_cycle' | 'auto_create_request' | 'auto_activate_project';
export type RecurrenceCycleCreationTarget = 'request_first' | 'project_direct';
export type RecurrenceStatus = 'not_recurring' | 'draft' | 'active' | 'paused' | 'ended';

/** How often a service is renewed, until when, and what each renewal takes over. Days are written YYYY-MM-DD. */
export const RECURRENCE_SETTINGS = {
  recurrenceEnabled: Boolean,
  /** Always stored like `recurrenceEnabled`; older records have only one of them. */
  isRecurringService: Boolean,
  recurrenceFrequency: textOrNull,
  recurrenceStartDate: textOrNull,
  recurrenceEndMode: textOrNull,
  recurrenceEndDate: textOrNull,
  /** All cycles of the plan, the first included. */
  recurrenceCycleCount: toNumber,
  recurrenceDayOfWeek: textOrNull,
  recurrenceDayOfMonth: toNumber,
  recurrenceQuarterTiming: textOrNull,
  recurrenceBiannualTiming: textOrNull,
  recurrenceYearMonth: textOrNull,
  recurrenceCustomNote: textOrNull,
  recurrenceClientNote: textOrNull,

  // Set by administrators only.
  recurrenceApprovalMode: textOrNull,
  recurrenceCycleCreationTarget: textOrNull,
  recurrenceCopyScopeAndExecution: toBoolean,
  recurrenceCopyProjectTaskTemplate: toBoolean,
  recurrenceAssignSameStaff: toBoolean,
  recurrenceDoNotCopyAutomatically: toBoolean,
  recurrenceAdminNote: textOrNull,
};

export type RecurrenceSettings = RecordOf<typeof RECURRENCE_SETTINGS>;

/** Where a plan stands, and which cycle of it a record is. */
export const RECURRING_CYCLE_TRACKING = {
  /** The same on the plan's first request and on all its renewals. */
  recurringPlanId: textOrNull,
  recurrenceStatus: textOrNull,
  nextRecurringRunAt: readRunDay,
  lastRecurringRunAt: readTime,
  lastGeneratedCycleLabel: textOrNull,
  lastGeneratedRequestId: textOrNull,
  lastGeneratedProjectId: textOrNull,
  /** Renewals made from this record; 0 on a renewal. */
  generatedCycleCount: (value: unknown) => toNumber(value) ?? 0,
  sourceRecurringRequestId: textOrNull,
  /** The project whose work phases and activities the renewals copy. */
  sourceRecurringProjectId: textOrNull,
  isRecurringCycle: toBoolean,
  /** From 2 on; the plan's first request and project have none. */
  recurringCycleNumber: toNumber,
  recurringCycleLabel: textOrNull,
  /** The title without the cycle's label. */
  baseRecurringTitle: textOrNull,
};

export type RecurringCycleTracking = RecordOf<typeof RECURRING_CYCLE_TRACKING>;

/** A plan as its rules take it: read or as stored, whole or in part. */
export type RecurringLike = Loosely<RecurrenceSettings & RecurringCycleTracking>;

export function toNumber(value: unknown): number | null {
  const text = normalizeText(value);
  const number = Number(text);
  return text && Number.isFinite(number) ? number : null;
}

export function toBoolean(value: unknown): boolean {
  return normalizeText(value).toLowerCase() === 'true';
}

/** Requests keep the day as text, renewals a moment of that day. The text stays one: a day must not shift. */
function readRunDay(value: unknown): Date | string | null {
  return typeof value === 'string' ? textOrNull(value) : readTime(value);
}
