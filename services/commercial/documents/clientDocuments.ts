import { serverTimestamp } from 'firebase/firestore';
import { waitWhileOnline } from '@/records/connection/behindActions';
import { deleteStoredFile, type FileContent, uploadFile } from '@/records/files/uploads';
import { recordAt } from '@/records/places';
import { readRecord } from '@/records/reads';
import { commitWrites, createRecord, drawId } from '@/records/writes';
import {
  buildClientDocument,
  type ClientDocument,
  type ClientDocumentDetails,
  getDocumentOutputId,
} from '@/services/commercial/documents/clientDocumentRecord';
import {
  type QuotationUpload,
  uploadProtectedQuotationDocument,
} from '@/services/commercial/quotations/quotationDocuments';
import { prepareNotificationEvent } from '@/services/communication/emails/emailEvents';
import { buildOutcome } from '@/services/communication/emails/eventRecords';
import { normalizeText } from '@/values/text';

export interface ClientDocumentUpload
  extends ClientDocumentDetails, FileContent, Pick<QuotationUpload, 'known' | 'press'> {
  mimeType?: string | null;
  /** Drawn once by a form. A document that stands under it counts as stored. */
  documentId?: string;
}

export interface UploadedClientDocument {
  /** The id of the copy in `client_documents`. */
  id: string;
  /** The id of the copy in the user's own list. A request's quotation has none. */
  legacyNestedDocumentId?: string;
  downloadURL: string;
  storagePath: string;
}

/**
 * Issues a file to a client company, and tells it of reports and certificates by e-mail. The quotation of a request isn't
 * issued yet: it goes out when the quotation is sent next.
 */
export async function uploadClientDocument(input: ClientDocumentUpload): Promise<UploadedClientDocument> {
  const { clientUid, category, fileName, file, fileUri, mimeType } = input;
  const requestId = normalizeText(input.requestId);
  if (category === 'quotation' && requestId) {
    const { known, press } = input;
    return uploadProtectedQuotationDocument({
      requestId,
      fileName,
      file,
      fileUri,
      mimeType,
      known,
      press,
    });
  }

  const { documentId: id = drawId() } = input;
  const path = `client_documents/${id}` as const;
  const nestedId = `${id}-copy`;
  // An earlier try may have been stored. Then its file counts.
  const earlier = input.documentId ? await readRecord(path) : null;
  const { downloadURL, storagePath } = earlier
    ? { downloadURL: normalizeText(earlier.downloadURL), storagePath: normalizeText(earlier.storagePath) }
    : await uploadFile({
        folder: `client-documents/${clientUid}`,
        name: fileName,
        file,
        fileUri,
        mimeType,
        policy: 'client_document',
      });
  const record = buildClientDocument(input, { downloadURL, storagePath });
  const fields = { ...record, createdAt: serverTimestamp(), updatedAt: serverTimestamp() };
  const nested = recordAt(`users/${clientUid}/client_documents/${nestedId}`);
  const event = prepareDocumentEvent(id, record);
  const isNew = await createRecord(path, { ...fields, legacyNestedDocumentId: nestedId }, (transaction) => {
    transaction.set(nested, { ...fields, mirroredClientDocumentId: id });
    event?.write(transaction);
  });
  if (isNew && event) await waitWhileOnline(event.queueEmails(), 'Document email event queue failed:');
  return { id, legacyNestedDocumentId: nestedId, downloadURL, storagePath };
}

/** Takes back an issued document, with the e-mails that haven't gone out yet. */
export async function takeBackDocument(
  { id, legacyNestedDocumentId, storagePath }: Omit<UploadedClientDocument, 'downloadURL'>,
  clientUid: string,
  hasEvent = false,
): Promise<void> {
  const event = hasEvent ? await readRecord(`notification_events/${id}`).catch(() => null) : null;
  await commitWrites((batch) => {
    batch.delete(recordAt(`client_documents/${id}`));
    if (legacyNestedDocumentId)
      batch.delete(recordAt(`users/${clientUid}/client_documents/${legacyNestedDocumentId}`));
    if (event?.status === 'pending')
      batch.update(
        recordAt(`notification_events/${id}`),
        buildOutcome({ emailQueueCount: 0, emailSkipReason: null }, serverTimestamp()),
      );
  });
  await deleteStoredFile(storagePath);
}

/**
 * Takes back what presses with other entries have issued, although they seemed to fail: the client must find only what was
 * entered last.
 */
export async function takeBackUnheard(ids: readonly string[], clientUid: string): Promise<void> {
  const stored = await Promise.all(ids.map((id) => readRecord(`client_documents/${id}`)));
  for (const document of stored) {
    if (!document) continue;
    const { id, legacyNestedDocumentId, storagePath } = document;
    const copy = { legacyNestedDocumentId: normalizeText(legacyNestedDocumentId) };
    const issued = { id, ...copy, storagePath: normalizeText(storagePath) };
    // oxlint-disable-next-line no-await-in-loop -- hardly ever more than one
    await takeBackDocument(issued, clientUid, findEvent(document) !== null);
  }
}

const EVENTS = {
  report: { eventType: 'report_uploaded', title: 'Report Uploaded' },
  certificate: { eventType: 'certificate_uploaded', title: 'Certificate Uploaded' },
  quotation: null,
  other: null,
} as const;

/** A project's last deliverable comes with the news that the project is completed. */
function findEvent({ category, documentPurpose }: { category?: unknown; documentPurpose?: unknown }) {
  const event = Object.entries(EVENTS).find(([name]) => name === category)?.[1] ?? null;
  return documentPurpose === 'final_project_closeout' ? null : event;
}

function prepareDocumentEvent(id: string, document: ClientDocument) {
  const event = findEvent(document);
  if (!event) return null;
  const { companyId, title, requestId, projectId, jobId, taskId } = document;
  const outputId = getDocumentOutputId(id, document.outputLevel);
  return prepareNotificationEvent(
    {
      ...event,
      companyId,
      category: 'reports',
      visibility: 'all_company_users',
      body: `${title} is available in your Tavrel documents.`,
      requestId,
      projectId,
      actionType: outputId && (projectId || jobId || taskId) ? 'open_output' : 'open_documents',
      route: outputId ? `/(client)/outputs/${outputId}` : `/(client)/document-details/${id}`,
      payload: {
        documentId: id,
        documentTitle: title,
        documentCategory: document.category,
        documentUrl: document.downloadURL,
        referenceCode: document.referenceCode,
        outputId,
        outputLevel: document.outputLevel,
        jobId,
        taskId,
      },
      source: { collection: 'client_documents', documentId: id },
    },
    id,
  );
}
