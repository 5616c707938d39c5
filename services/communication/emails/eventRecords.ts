import type { WriteTime } from '@/records/writeTime';
import type { NotificationEventInput, QueuedEvent } from '@/services/communication/emails/emailEvents';
import {
  type buildEmailPayloadForRecipient,
  readEventLinks,
} from '@/services/communication/emails/emailMessages';
import { normalizeText } from '@/values/text';

// Builds the records that are stored for an event and its e-mails.

export function buildEvent(
  event: NotificationEventInput,
  { companyId, createdBy }: { companyId: string; createdBy: string | null },
  now: WriteTime,
) {
  return {
    eventType: event.eventType,
    companyId,
    category: event.category,
    visibility: event.visibility,
    title: normalizeText(event.title),
    body: normalizeText(event.body),
    restrictedBody: normalizeText(event.restrictedBody),
    ...(event.forOthers && { forOthers: event.forOthers }),
    ...readEventLinks(event),
    payload: event.payload ?? {},
    source: event.source ?? {},
    emailSubjectOverride: normalizeText(event.emailSubjectOverride),
    emailBodyOverride: normalizeText(event.emailBodyOverride),
    emailRestrictedBodyOverride: normalizeText(event.emailRestrictedBodyOverride),
    /** The user who caused the event. If the event's e-mails couldn't be queued, this user's app queues them later. */
    createdBy,
    status: 'pending',
    emailQueueCount: 0,
    createdAt: now,
    processedAt: null,
    updatedAt: now,
  };
}

type EmailMessage = NonNullable<ReturnType<typeof buildEmailPayloadForRecipient>>;

export function buildQueuedEmail(message: EmailMessage, now: WriteTime) {
  return { ...message, createdAt: now, sentAt: null, updatedAt: now };
}

export function buildOutcome(outcome: Omit<QueuedEvent, 'eventId'>, now: WriteTime) {
  return {
    ...outcome,
    status: 'processed',
    processedAt: now,
    updatedAt: now,
  };
}
