import { serverTimestamp } from 'firebase/firestore';
import {
  type QuotationEntries,
  readQuotationDraft,
  SUPPORT_FILE_KINDS,
  type SupportFileKind,
  toStoredDraft,
} from '@/services/commercial/quotations/quotationDraft';
import { SUPPORT_FILE_FIELDS } from '@/services/commercial/quotations/quotationRecord';
import { type PlanEntries, readPlanEntries, toStoredPlan } from '@/services/commercial/renewals/planEntries';
import { changeStoredRequest, requestReference } from '@/services/commercial/requests/changeStoredRequest';
import { type RequestFile, uploadRequestFiles } from '@/services/commercial/requests/requestAttachments';
import { mergeRequestCommercial, toCommercialAmount } from '@/services/commercial/requests/requestCommercial';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { auth } from '@/session/backend';
import { REPEATABLE } from '@/session/marks';
import type { Row } from '@/session/storedRecords';
import { commitWrites } from '@/session/writes';
import { firstText, normalizeText } from '@/values/text';

// Stores what an administrator has prepared. The client sees none of it until it is sent.

/** What somebody has touched. All else stays as it is stored, so that a save undoes no one else's changes. */
export interface RequestEdits {
  /** Null while the quotation is locked: its terms are left alone then. */
  quotation: Partial<QuotationEntries> | null;
  plan: Partial<PlanEntries>;
  isClientEditable?: boolean;
}

/** Stores the terms and the repeat plan, and returns the fields that it has written. */
export function saveQuotationDraft(
  shown: Row<'project_requests'>,
  edits: RequestEdits,
): Promise<ProjectRequestLike> {
  return changeStoredRequest(shown.id, (stored, transaction) => {
    // The screen also knows a project that names the request, even if the request doesn't name it.
    const request: Row<'project_requests'> = {
      ...stored,
      projectId: firstText(stored.projectId, shown.projectId),
      linkedProjectStatus: firstText(stored.linkedProjectStatus, shown.linkedProjectStatus),
    };
    const terms = edits.quotation && toStoredDraft(readQuotationDraft(request, edits.quotation));
    if (terms) {
      for (const field of SUPPORT_FILE_FIELDS) terms[field] = stored[field] ?? null;
      const price = toCommercialAmount(terms.quotationAmount, terms.quotationCurrency);
      mergeRequestCommercial(transaction, shown.id, price);
    }
    const { isClientEditable } = edits;
    const fields = {
      status: getRequestDisplayStatus(request.status, request.linkedProjectStatus),
      ...(isClientEditable !== undefined && { isClientEditable }),
      ...toStoredPlan(request, { ...readPlanEntries(request), ...edits.plan }),
      ...terms,
    };
    return { fields, result: fields, mark: REPEATABLE };
  });
}

/**
 * Uploads the file that goes with the request's scope or plan, and returns the fields that name it. The previous file
 * stays in storage: versions that were sent, renewals and copied packages can name it.
 */
export async function uploadSupportFile(
  request: Row<'project_requests'>,
  kind: SupportFileKind,
  file: RequestFile,
): Promise<ProjectRequestLike> {
  const [stored] = await uploadRequestFiles({
    clientId: normalizeText(request.clientId),
    requestCode: firstText(request.requestCode, request.id),
    files: [{ ...file, name: firstText(file.name, `${kind}-support-file`) }],
  });
  if (!stored) throw new Error('No upload result returned.');
  const { prefix, fileType } = SUPPORT_FILE_KINDS[kind];
  const fields = {
    [`${prefix}Name`]: stored.name,
    [`${prefix}Url`]: stored.fileUrl,
    [`${prefix}StoragePath`]: stored.storagePath,
    [`${prefix}UploadedBy`]: auth.currentUser?.uid ?? null,
    [`${prefix}Type`]: fileType,
  };
  await commitWrites((batch) =>
    batch.update(requestReference(request.id), {
      ...fields,
      [`${prefix}UploadedAt`]: serverTimestamp(),
      updatedAt: serverTimestamp(),
    }),
  );
  return { ...fields, [`${prefix}UploadedAt`]: new Date() };
}
