import {
  getProjectBillingCommercialRecord,
  recordBillingStep,
} from '@/services/commercial/billing/billingRecords';
import {
  type BillingActor,
  confirmPurchaseOrder,
  type Invoice,
  recordPayment,
  recordReminder,
  rejectPurchaseOrder,
  requestPurchaseOrder,
  sendInvoice,
} from '@/services/commercial/billing/billingSteps';
import {
  type BillingDocumentUpload,
  uploadProjectBillingDocument,
} from '@/services/commercial/billing/billingSubmissions';
import type { BillingSubmission } from '@/services/commercial/billing/projectCommercial';
import {
  type BillingReminderType,
  notifyProjectInvoiceReady,
  notifyProjectInvoiceUpdated,
  notifyProjectPaymentConfirmed,
  notifyProjectPurchaseOrderConfirmed,
  notifyProjectPurchaseOrderRequested,
  notifyProjectUpdate,
  queueProjectBillingReminderEmail,
} from '@/services/work/notices/projectNotices';
import type { ProjectSubject } from '@/services/work/notices/projectSubject';
import { deleteStoredFile } from '@/session/files/uploads';

// Each billing step of an administrator together with what the client hears of it. A failed notice fails the action,
// although its step is stored: `onStored` lets a form close in between, since a second try would repeat the step.

export interface BillingCase {
  project: ProjectSubject;
  actor: BillingActor;
}

/** For an action whose dialog stays open after a failure: another try goes on with the part that failed. */
function resumable(...parts: (() => Promise<unknown>)[]) {
  return async () => {
    for (let part = parts[0]; part; part = parts[0]) {
      // oxlint-disable-next-line no-await-in-loop -- each needs the one before it
      await part();
      parts.shift();
    }
  };
}

export function preparePurchaseOrderRequest({ project, actor }: BillingCase, message: string) {
  return resumable(
    () => recordBillingStep(project.projectId, requestPurchaseOrder(message), actor),
    () => notifyProjectPurchaseOrderRequested(project),
  );
}

export async function acceptPurchaseOrder({ project, actor }: BillingCase, submission: BillingSubmission) {
  await recordBillingStep(project.projectId, confirmPurchaseOrder(submission), actor);
  await notifyProjectPurchaseOrderConfirmed(project);
}

export async function sendPurchaseOrderBack(
  { project, actor }: BillingCase,
  { submission, reason }: { submission: BillingSubmission; reason: string },
  onStored: () => void,
) {
  await recordBillingStep(project.projectId, rejectPurchaseOrder(submission, reason), actor);
  onStored();
  const message = reason.trim()
    ? `Your Purchase Order was rejected. Reason: ${reason.trim().replace(/\.$/, '')}. Please resubmit.`
    : 'Your submitted Purchase Order was rejected. Please upload a corrected version.';
  await notifyProjectUpdate({ ...project, message });
}

/** A reminder goes out by e-mail only, which is queued before the history notes it. */
export function prepareBillingReminder(
  { project, actor }: BillingCase,
  reminderType: BillingReminderType,
  invoiceNumber: string | null,
) {
  return resumable(
    () => queueProjectBillingReminderEmail({ ...project, reminderType, invoiceNumber, createdBy: actor.id }),
    () => recordBillingStep(project.projectId, recordReminder(reminderType), actor),
  );
}

/** An invoice whose file isn't uploaded yet. */
export type InvoiceDetails = Omit<Invoice, `invoiceFile${string}`>;
export type InvoiceFile = Omit<BillingDocumentUpload, 'projectId' | 'kind'>;

export async function issueInvoice(
  { project, actor }: BillingCase,
  { details, file }: { details: InvoiceDetails; file: InvoiceFile },
  onStored: () => void,
) {
  const { projectId } = project;
  const upload = await uploadProjectBillingDocument({ ...file, projectId, kind: 'invoices' });
  const step = sendInvoice({
    ...details,
    invoiceFileName: upload.fileName,
    invoiceFileUrl: upload.downloadURL,
    invoiceFileStoragePath: upload.storagePath,
  });
  const type = await recordBillingStep(projectId, step, actor).catch((error: unknown) => {
    takeUploadBack(projectId, upload.storagePath).catch(() => {});
    throw error;
  });
  onStored();
  const notify = type === 'invoice_updated' ? notifyProjectInvoiceUpdated : notifyProjectInvoiceReady;
  await notify({ ...project, invoiceNumber: details.invoiceNumber });
}

/**
 * The step may be stored although it seemed to fail, and then the record names the file. When the record can't be read, the
 * backend decides: it refuses to delete a file in use.
 */
async function takeUploadBack(projectId: string, storagePath: string) {
  const record = await getProjectBillingCommercialRecord(projectId).catch(() => null);
  const isNamed = record?.history.some((entry) => entry.fileStoragePath === storagePath);
  if (!isNamed) await deleteStoredFile(storagePath);
}

export async function confirmPayment(
  { project, actor }: BillingCase,
  payment: { reference: string; note: string },
  onStored: () => void,
) {
  await recordBillingStep(project.projectId, recordPayment(payment), actor);
  onStored();
  await notifyProjectPaymentConfirmed(project);
}
