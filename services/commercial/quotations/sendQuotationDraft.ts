import { serverTimestamp } from 'firebase/firestore';
import { sendQuotation } from '@/services/commercial/quotations/changeStoredQuotation';
import type { LinkedQuotationDocument } from '@/services/commercial/quotations/linkedDocuments';
import { formatAmountWithCommas } from '@/services/commercial/quotations/quotationAmounts';
import {
  findDraftChanges,
  type QuotationDraft,
  toDraftDetails,
  toQuotationOffer,
} from '@/services/commercial/quotations/quotationDraft';
import type { QuotationOffer } from '@/services/commercial/quotations/quotationOffer';
import { buildQuotationSignature } from '@/services/commercial/quotations/quotationSignature';
import { writeRequestClientNotice } from '@/services/commercial/requests/requestClientNotice';
import { isAdminCreatedRequest } from '@/services/commercial/requests/requestStatus';
import { queueNotificationEvent } from '@/services/work/emails/emailEvents';
import { auth } from '@/session/backend';
import { recordAt } from '@/session/places';
import type { Row } from '@/session/storedRecords';
import { commitWrites } from '@/session/writes';
import { firstText, normalizeText } from '@/values/text';

export interface DraftToSend {
  /** As the administrator saw it. */
  request: Row<'project_requests'>;
  /** As notice and e-mail name the request. */
  title: string;
  draft: QuotationDraft;
  document: LinkedQuotationDocument | null;
  isResend: boolean;
}

/**
 * Sends a draft as the next version of its quotation, and tells the client. When something fails after the version is
 * stored, it is sent all the same.
 */
export async function sendQuotationDraft(sending: DraftToSend): Promise<void> {
  const { request, title, draft, document } = sending;
  const sender = auth.currentUser;
  const offer: QuotationOffer = {
    ...toQuotationOffer(draft),
    document,
    changedFields: findDraftChanges(request, draft, document).changedFields,
    sentBy: sender?.uid ?? null,
    sentByName: firstText(sender?.displayName, sender?.email),
  };
  await sendQuotation({
    requestId: request.id,
    shownRequest: request,
    offer,
    details: {
      ...toDraftDetails(draft),
      lastSentQuotationSignature: buildQuotationSignature(title, offer, document),
    },
  });
  if (document?.sourceCollection === 'user_client_documents') {
    const listed = recordAt(`users/${normalizeText(request.clientId)}/client_documents/${document.id}`);
    await commitWrites((batch) => batch.update(listed, { status: 'sent', sentAt: serverTimestamp() }));
  }
  await tellClient(sending, offer);
}

async function tellClient({ request, title, draft, isResend }: DraftToSend, offer: QuotationOffer) {
  const isProposal = isAdminCreatedRequest(request);
  const news = {
    title: `${isProposal ? 'Proposal & Quotation' : 'Quotation'} ${isResend ? 'Updated' : 'Sent'}`,
    actionType: 'open_quotation',
    route: `/(client)/quotation-review/${request.id}`,
  } as const;
  await writeRequestClientNotice(request, {
    ...news,
    // Members who may not see prices don't get notices of this type.
    type: 'quotation',
    message: isProposal
      ? `Tavrel has prepared a proposal with scope, commercial terms, and timeline for your review: ${title}.`
      : `Your quotation for ${title} has been sent. Amount: ${offer.currency} ${formatAmountWithCommas(offer.amount)}.`,
  });
  queueNotificationEvent({
    ...news,
    eventType: isResend ? 'quotation_revised' : 'quotation_sent',
    companyId: firstText(request.companyId, request.clientId),
    category: 'commercial',
    visibility: 'full_access_only',
    body: isProposal
      ? `Tavrel sent a Proposal & Quotation for ${title} for client review.`
      : `A quotation for ${title} has been sent for review.`,
    requestId: request.id,
    payload: {
      quotationAmount: offer.amount,
      quotationCurrency: offer.currency,
      targetCompletionDate: draft.targetCompletionDate,
      estimatedDuration: offer.estimatedDuration,
    },
    source: { collection: 'project_requests', documentId: request.id },
  }).catch((error: unknown) => console.warn('Quotation email event queue failed:', error));
}
