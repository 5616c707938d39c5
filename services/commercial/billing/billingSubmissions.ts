import { collection, doc, serverTimestamp } from 'firebase/firestore';
import { normalizeProjectBillingSummary } from '@/services/commercial/billing/projectBilling';
import { createAdminNotice } from '@/services/work/notices/noticeInbox';
import { db } from '@/session/backend';
import { findOwnCompanyRow } from '@/session/company/companyRows';
import { type FileContent, uploadFile } from '@/session/files/uploads';
import { newRecord } from '@/session/marks';
import { normalizeText, type OptionalText, textOrNull } from '@/values/text';
import { changeRecords } from '@/session/writes';

// A client answers a bill with a purchase order. Each one stays on file, also when it was rejected.

export interface PurchaseOrder {
  projectId: string;
  requestId?: OptionalText;
  clientId: string;
  poNumber: string;
  poDate?: OptionalText;
  poAmount?: OptionalText;
  poCurrency?: OptionalText;
  poFileName: string;
  poFileUrl: string;
  poFileStoragePath: string;
  poClientNote?: OptionalText;
  submittedBy: string;
  submittedByName?: OptionalText;
}

export interface BillingDocumentUpload extends FileContent {
  projectId: string;
  /** Purchase orders come from clients, invoices from administrators. */
  kind: 'po-submissions' | 'invoices';
  fileName: string;
  mimeType?: string | null;
}

export async function uploadProjectBillingDocument(input: BillingDocumentUpload) {
  const projectId = normalizeText(input.projectId);
  const fileName = normalizeText(input.fileName);
  if (!projectId) throw new Error('A project ID is required for billing upload.');
  if (!fileName) throw new Error('A file is required for billing upload.');
  const { storagePath, downloadURL } = await uploadFile({
    folder: `project-billing/${projectId}/${input.kind}`,
    name: fileName,
    file: input.file,
    fileUri: input.fileUri,
    mimeType: input.mimeType,
    policy: 'billing_document',
  });
  return { fileName, storagePath, downloadURL };
}

const REQUIRED = [
  'submittedBy',
  'clientId',
  'poNumber',
  'poFileName',
  'poFileUrl',
  'poFileStoragePath',
] as const;

/** Stores a client's purchase order, tells the administrators, and gives its id. */
export async function submitProjectBillingPo(order: PurchaseOrder): Promise<string> {
  for (const field of REQUIRED) if (!normalizeText(order[field])) throw new Error(`${field} is required`);
  const projectId = normalizeText(order.projectId);
  const submittedByName = textOrNull(order.submittedByName);
  const submission = doc(collection(db, 'projects', projectId, 'billing_submissions'));

  const project = await findOwnCompanyRow('projects', projectId);
  if (!project) throw new Error('This project no longer exists.');
  // Another one would take the confirmation back. The backend refuses it too, should that come in between.
  if (normalizeProjectBillingSummary(project.billing).poStatus === 'confirmed') {
    throw new Error('Purchase Order submission is not available for this billing stage.');
  }
  const companyId = textOrNull(project.companyId);

  await changeRecords(async (transaction) => {
    transaction.set(submission, {
      projectId,
      requestId: textOrNull(order.requestId) ?? textOrNull(project.requestId),
      companyId,
      clientId: normalizeText(order.clientId),
      poNumber: normalizeText(order.poNumber),
      poDate: textOrNull(order.poDate),
      poAmount: textOrNull(order.poAmount),
      poCurrency: textOrNull(order.poCurrency),
      poFileName: normalizeText(order.poFileName),
      poFileUrl: normalizeText(order.poFileUrl),
      poFileStoragePath: normalizeText(order.poFileStoragePath),
      poClientNote: textOrNull(order.poClientNote),
      status: 'submitted',
      submittedAt: serverTimestamp(),
      submittedBy: normalizeText(order.submittedBy),
      submittedByName,
      createdAt: serverTimestamp(),
      updatedAt: serverTimestamp(),
    });
    // Field by field: a client may not read the project, and an administrator may be changing the rest of its billing.
    transaction.update(doc(db, 'projects', projectId), {
      'billing.enabled': true,
      'billing.poStatus': 'submitted',
      'billing.lastBillingActionAt': serverTimestamp(),
      'billing.lastBillingActionBy': submittedByName ?? 'Client',
      updatedAt: serverTimestamp(),
    });
    return { result: null, mark: newRecord(submission) };
  });

  // The order is stored, whether or not anybody hears of it.
  await createAdminNotice({
    type: 'billing',
    actionType: 'po_submitted_by_client',
    title: 'Purchase Order Submitted',
    message: `${submittedByName ?? 'A client'} submitted a Purchase Order for project ${projectId}.`,
    projectId,
    clientId: normalizeText(order.clientId),
    companyId,
    route: `/(admin)/projects/${projectId}`,
  }).catch(() => {});
  return submission.id;
}
