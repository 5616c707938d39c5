import type { Press } from '@/records/presses';
import { readRecord } from '@/records/reads';
import type { Row } from '@/records/storedRecords';
import { getPrimaryName } from '@/screens/admin/shared/clients/clientNames';
import type { ClientDocumentCategory } from '@/services/commercial/documents/clientDocumentRecord';
import { takeBackUnheard, uploadClientDocument } from '@/services/commercial/documents/clientDocuments';
import {
  type KnownQuotationFiles,
  readProtectedQuotationDocument,
} from '@/services/commercial/quotations/quotationDocuments';
import type { PickedFile } from '@/ui/forms/pickFiles';
import { firstText, normalizeWord, textOrNull } from '@/values/text';

/** What the page's address says. Each is empty when it says nothing. */
export interface UploadTarget {
  uid: string;
  requestId: string;
  projectId: string;
  category: string;
}

export interface UploadEntries {
  category: ClientDocumentCategory;
  title: string;
  description: string;
  status: string;
  projectType: string;
  referenceCode: string;
}

export interface UploadContext {
  /** Null when it couldn't be read. */
  profile: Row<'users'> | null;
  clientName: string;
  /** With which the form begins. */
  entries: UploadEntries;
  /** The place of the request's quotation file. Null for none, and undefined when it couldn't be read. */
  quotationFile?: string | null;
}

function normalizeCategory(text: string): ClientDocumentCategory {
  const word = normalizeWord(text);
  if (/quotation|quote/.test(word)) return 'quotation';
  return (['report', 'certificate'] as const).find((category) => word.includes(category)) ?? 'other';
}

/**
 * Null when there is no such client. Never fails: without its client's name and the request's words the form is still of use.
 */
export async function loadUploadContext({
  uid,
  requestId,
  category,
}: UploadTarget): Promise<UploadContext | null> {
  const [profile, request, quotationFile] = await Promise.all([
    uid ? readRecord(`users/${uid}`).catch(goWithout) : undefined,
    uid && requestId ? readRecord(`project_requests/${requestId}`).catch(goWithout) : undefined,
    requestId
      ? readProtectedQuotationDocument(requestId, { prefer: 'draft' }).catch(() => undefined)
      : undefined,
  ]);
  if (profile === null) return null;
  const name = request && firstText(request.title, request.requestType, 'Request');
  return {
    profile: profile ?? null,
    clientName: getPrimaryName(profile ?? null),
    entries: {
      category: request && !category ? 'quotation' : normalizeCategory(category),
      title: name ? `${name} Quotation` : '',
      description: name ? `Official quotation for ${name}.` : '',
      status: 'issued',
      projectType: '',
      referenceCode: '',
    },
    quotationFile: quotationFile && quotationFile.storagePath,
  };
}

function goWithout(error: unknown): undefined {
  console.warn('Failed loading upload context:', error);
}

/** Stores the file. The result tells whether it became the request's quotation instead of a document of the client's. */
export async function uploadDocument(
  { uid, requestId, projectId }: UploadTarget,
  form: {
    press: Press;
    known?: KnownQuotationFiles;
    profile: Row<'users'> | null;
    entries: UploadEntries;
    file: PickedFile;
  },
): Promise<{ isQuotationFile: boolean }> {
  const { press, entries, file } = form;
  // Under the own id of an invited member his company would hear nothing of the document.
  const profile = form.profile ?? (await readRecord(`users/${uid}`));
  await takeBackUnheard(press.earlierIds, uid);
  await uploadClientDocument({
    ...entries,
    documentId: press.id,
    press,
    known: form.known,
    clientUid: uid,
    companyId: textOrNull(profile?.companyId),
    requestId,
    projectId,
    fileName: file.name || 'document',
    fileUri: file.uri,
  });
  return { isQuotationFile: entries.category === 'quotation' && requestId !== '' };
}
