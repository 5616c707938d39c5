import { doc, serverTimestamp } from 'firebase/firestore';
import type { NotificationEventType } from '@/services/work/emails/emailCopy';
import {
  buildEmailPayloadForRecipient,
  determineEmailSkipReason,
  readSubject,
  resolveEligibleRecipients,
  type EmailMessage,
} from '@/services/work/emails/emailMessages';
import type { ClientNoticeMetadata, ClientNotificationType } from '@/services/work/notices/noticeRecords';
import { resolveCompanyNotificationRecipients } from '@/session/company/notificationRecipients';
import type { NotificationRecipientCategory } from '@/session/company/recipientCategories';
import { recordsIn } from '@/session/places';
import { stripUndefined } from '@/session/stripUndefined';
import { deliverWhenOnline } from '@/session/writes';
import { normalizeText, type OptionalText } from '@/values/text';

// The e-mails to a client company. Each event is stored with one finished message for each recipient, and a sender
// outside the app delivers them. Without a network these writes wait for one: they run behind the action that caused
// them, and late is better than never.

type NotificationEventVisibility = 'all_company_users' | 'full_access_only';

export type EmailSkipReason =
  | 'no_company_recipients'
  | 'no_full_access_commercial_recipient'
  | 'no_eligible_recipients'
  | 'no_matching_category';

/** What decides who gets an event's e-mail. */
export interface EventAudience {
  category: NotificationRecipientCategory;
  visibility: NotificationEventVisibility;
}

interface EventKind extends EventAudience {
  eventType: NotificationEventType;
}

export interface EventSubject {
  requestId?: OptionalText;
  projectId?: OptionalText;
  jobId?: OptionalText;
  taskId?: OptionalText;
  concernId?: OptionalText;
  actionType?: OptionalText;
  /** The screen that the event is about, with its group segments. Without one the e-mail has no button. */
  route?: OptionalText;
}

export interface NotificationEventInput extends EventKind, EventSubject {
  /** Without one nothing is written. */
  companyId: OptionalText;
  title: OptionalText;
  body: OptionalText;
  /** What members of restricted access read in place of the body. */
  restrictedBody?: OptionalText;
  payload?: Record<string, unknown> | null;
  /** The record that caused the event, and who did it. */
  source?: { collection: string; documentId: string | null; createdBy?: string | null } | null;
  /** The subject of the event's type when absent. */
  emailSubjectOverride?: OptionalText;
  emailBodyOverride?: OptionalText;
  emailRestrictedBodyOverride?: OptionalText;
}

export interface QueuedEvent {
  eventId: string;
  emailQueueCount: number;
  emailSkipReason: EmailSkipReason | null;
}

/** What a client notice says about its own e-mail. The first three fields count only together. */
export interface NotificationEventHints {
  emailEventType?: NotificationEventType;
  emailCategory?: NotificationRecipientCategory;
  emailVisibility?: NotificationEventVisibility;
  emailSubject?: OptionalText;
  emailBody?: OptionalText;
  emailRestrictedBody?: OptionalText;
}

export interface ClientNoticeEmailInput extends EventSubject {
  notificationId: OptionalText;
  companyId: OptionalText;
  type: ClientNotificationType;
  title: string;
  body: string;
  restrictedBody?: OptionalText;
  documentTitle?: OptionalText;
  payload?: Record<string, unknown> | null;
  metadata?: ClientNoticeMetadata | null;
}

const commercial = { category: 'commercial', visibility: 'full_access_only' } as const;
const general = { category: 'general', visibility: 'all_company_users' } as const;
const operational = { category: 'operational', visibility: 'all_company_users' } as const;
const reports = { category: 'reports', visibility: 'all_company_users' } as const;
const completions = { category: 'completions', visibility: 'all_company_users' } as const;
const concerns = { category: 'concerns', visibility: 'all_company_users' } as const;

const EVENT_OF_NOTICE: Partial<Record<ClientNotificationType, EventKind>> = {
  quotation_sent: { eventType: 'quotation_sent', ...commercial },
  quotation_update: { eventType: 'quotation_revised', ...commercial },
  request_proposal: { eventType: 'request_proposal_created', ...general },
  request_proposal_accepted: { eventType: 'request_proposal_accepted', ...general },
  request_proposal_declined: { eventType: 'request_proposal_declined', ...general },
  task_rescheduled: { eventType: 'task_rescheduled', ...operational },
  task_completed: { eventType: 'task_completed', ...operational },
  task_updated: { eventType: 'task_updated', ...operational },
  task_created: { eventType: 'task_updated', ...operational },
  task_deleted: { eventType: 'task_updated', ...operational },
  job_status: { eventType: 'task_updated', ...operational },
  project: { eventType: 'project_update', ...operational },
  output_released: { eventType: 'output_released', ...reports },
  broadcast: { eventType: 'broadcast_sent', ...general },
  concern_update: { eventType: 'concern_updated', ...concerns },
  client_message: { eventType: 'client_message', ...general },
};

/** Stores an event and its e-mails. Returns null when the event belongs to no company. */
export async function queueNotificationEvent(input: NotificationEventInput): Promise<QueuedEvent | null> {
  const event = stripUndefined(input);
  const companyId = normalizeText(event.companyId);
  if (!companyId) return null;
  const record = doc(recordsIn('notification_events'));
  const fields = {
    eventType: event.eventType,
    companyId,
    category: event.category,
    visibility: event.visibility,
    title: normalizeText(event.title),
    body: normalizeText(event.body),
    restrictedBody: normalizeText(event.restrictedBody),
    ...readSubject(event),
    payload: event.payload ?? {},
    source: event.source ?? {},
    status: 'pending',
    emailQueueCount: 0,
    createdAt: serverTimestamp(),
    processedAt: null,
    updatedAt: serverTimestamp(),
  };
  await deliverWhenOnline((batch) => batch.set(record, fields));

  const recipients = await resolveCompanyNotificationRecipients(companyId);
  const messages = resolveEligibleRecipients(event, recipients).flatMap(
    (recipient) => buildEmailPayloadForRecipient(record.id, event, recipient) ?? [],
  );
  await Promise.all(messages.map((message) => queueEmail(event, message)));

  const outcome = {
    emailQueueCount: messages.length,
    emailSkipReason: messages.length > 0 ? null : determineEmailSkipReason(event, recipients),
  };
  await deliverWhenOnline((batch) => batch.update(record, buildOutcome(outcome)));
  return { eventId: record.id, ...outcome };
}

export function buildOutcome(outcome: Omit<QueuedEvent, 'eventId'>) {
  return {
    ...outcome,
    status: 'processed',
    processedAt: serverTimestamp(),
    updatedAt: serverTimestamp(),
  };
}

/** Stores the e-mail that goes with a client notice. Returns null when there is none. */
export async function queueClientNotificationEmailEvent(
  notice: ClientNoticeEmailInput,
): Promise<QueuedEvent | null> {
  const kind = mapClientNotificationToEvent(notice);
  if (!normalizeText(notice.companyId) || !kind) return null;
  const { companyId, title, body, restrictedBody, payload, metadata } = notice;
  return queueNotificationEvent({
    ...kind,
    ...readSubject(notice),
    companyId,
    title,
    body,
    restrictedBody,
    payload,
    emailSubjectOverride: metadata?.emailSubject,
    emailBodyOverride: metadata?.emailBody,
    emailRestrictedBodyOverride: metadata?.emailRestrictedBody,
    source: { collection: 'client_notifications', documentId: notice.notificationId || null },
  });
}

export function mapClientNotificationToEvent({
  type,
  title,
  documentTitle,
  metadata,
}: Pick<ClientNoticeEmailInput, 'type' | 'documentTitle' | 'metadata'> & {
  title?: OptionalText;
}): EventKind | null {
  const hinted = {
    eventType: normalizeText(metadata?.emailEventType),
    category: normalizeText(metadata?.emailCategory),
    visibility: normalizeText(metadata?.emailVisibility),
  };
  if (Object.values(hinted).every(Boolean)) return hinted as EventKind;
  if (type === 'document') return inferDocumentEvent(`${title ?? ''} ${documentTitle ?? ''}`.toLowerCase());
  return EVENT_OF_NOTICE[type] ?? null;
}

function inferDocumentEvent(titles: string): EventKind {
  if (titles.includes('certificate')) return { eventType: 'certificate_uploaded', ...reports };
  if (titles.includes('completion')) return { eventType: 'completion_file_available', ...completions };
  return { eventType: 'report_uploaded', ...reports };
}

async function queueEmail(
  { eventType, companyId, category, visibility }: NotificationEventInput,
  message: EmailMessage,
) {
  const record = doc(recordsIn('email_notification_queue'));
  try {
    await deliverWhenOnline((batch) =>
      batch.set(record, {
        ...message,
        createdAt: serverTimestamp(),
        sentAt: null,
        updatedAt: serverTimestamp(),
      }),
    );
  } catch (error) {
    console.warn('email_notification_queue addDoc failed', {
      eventType,
      companyId,
      category,
      visibility,
      hasRecipientEmail: Boolean(message.recipientEmail),
      error: error instanceof Error ? error.message : error,
    });
    throw error;
  }
}
