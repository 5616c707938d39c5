import { serverTimestamp, type Transaction } from 'firebase/firestore';
import { assertNotMovedOn } from '@/services/commercial/quotations/changeStoredQuotation';
import {
  type QuotationEntries,
  readQuotationDraft,
  SUPPORT_FILE_KINDS,
  type SupportFileKind,
  toStoredDraft,
} from '@/services/commercial/quotations/quotationDraft';
import { SUPPORT_FILE_FIELDS } from '@/services/commercial/quotations/quotationRecord';
import { mergePlan, type PlanEntries, readPlanEntries } from '@/services/commercial/renewals/planEntries';
import type { RepeatServiceLike } from '@/services/commercial/renewals/renewalDates';
import { changeStoredRequest, requestEntries } from '@/services/commercial/requests/changeStoredRequest';
import { type RequestFile, uploadRequestFiles } from '@/services/commercial/requests/requestAttachments';
import { mergeRequestCommercial, toCommercialAmount } from '@/services/commercial/requests/requestCommercial';
import type { ProjectRequestLike } from '@/services/commercial/requests/requestRecord';
import { getRequestDisplayStatus } from '@/services/commercial/requests/requestStatus';
import { auth } from '@/session/backend';
import { EntryChangedError, Refusal } from '@/session/errors';
import { REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import type { Row } from '@/session/storedRecords';
import { isSame } from '@/values/isSame';
import { readFields } from '@/values/recordShape';
import { firstText, normalizeText } from '@/values/text';

// Stores what an administrator has prepared. The client sees none of it until it is sent.

/** What somebody has touched. All else stays as it is stored, so that a save undoes no one else's changes. */
export interface RequestEdits {
  /** Null while the quotation is locked: its terms are left alone then. */
  quotation: Partial<QuotationEntries> | null;
  plan: Partial<PlanEntries>;
  isClientEditable?: boolean;
}

/** What an error calls the entries. */
const ENTRY_NAMES: Record<keyof QuotationEntries, string> = {
  adjustedTitle: 'The adjusted title',
  scopeSummary: 'The scope summary',
  executionPlan: 'The execution plan',
  changeSummary: 'The change summary',
  reasonAnswer: 'The reason for the changes',
  whyChanged: 'The reason for the changes',
  adminNotes: 'The internal admin notes',
  currency: 'The currency',
  amount: 'The quotation amount',
  estimatedDuration: 'The estimated duration',
  targetCompletionDate: 'The target completion date',
};

/** Stores the terms and the repeat plan, and returns the fields that it has written. */
export function saveQuotationDraft(
  shown: Row<'project_requests'>,
  edits: RequestEdits,
  /** What stood there when he changed the entries: a page that has heard of a colleague's since shows his own over it. */
  before = { quotation: readQuotationDraft(shown) as QuotationEntries, plan: readPlanEntries(shown) },
): Promise<ProjectRequestLike> {
  return changeStoredRequest(shown.id, async (stored, transaction) => {
    // The screen also knows a project that names the request, even if the request doesn't name it.
    const request: Row<'project_requests'> = {
      ...stored,
      projectId: firstText(stored.projectId, shown.projectId),
      linkedProjectStatus: firstText(stored.linkedProjectStatus, shown.linkedProjectStatus),
    };
    if (edits.isClientEditable !== undefined) assertNotMovedOn(shown, request);
    if (edits.quotation && Object.keys(edits.quotation).length > 0) {
      assertNotMovedOn(shown, request);
      const now: QuotationEntries = readQuotationDraft(request);
      const change = { changed: edits.quotation, shown: before.quotation, stored: now };
      const entry = requestEntries.findUnseen(shown.id, change);
      if (entry) throw new EntryChangedError(ENTRY_NAMES[entry], now[entry]);
    }
    const planChange = { changed: edits.plan, shown: before.plan, stored: readPlanEntries(request) };
    if (requestEntries.findUnseen(shown.id, planChange)) {
      throw new EntryChangedError('The repeat-service plan');
    }
    const plan = mergePlan(request, edits.plan);
    await storePlanOnProject(transaction, request.projectId, plan);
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
      ...plan,
      ...terms,
    };
    const entries = {
      ...pickTouched(edits.plan, readPlanEntries(plan)),
      ...(edits.quotation && terms && pickTouched(edits.quotation, readQuotationDraft(terms))),
    };
    return { fields, entries, result: fields, mark: REPEATABLE };
  });
}

/** A project shows the plan of its request, and has a copy of it. */
async function storePlanOnProject(transaction: Transaction, projectId: unknown, plan: RepeatServiceLike) {
  const id = normalizeText(projectId);
  // Older requests can name a project that is gone.
  const project = id ? await transaction.get(recordAt(`projects/${id}`)) : null;
  if (!project?.exists() || isSame(readPlanEntries(project.data()), readPlanEntries(plan))) return;
  transaction.update(project.ref, { ...plan, updatedAt: serverTimestamp() });
}

/** The touched entries as the request has them: without outer blanks, for one. */
function pickTouched<Entries extends object>(touched: Partial<Entries>, stored: Entries) {
  return Object.fromEntries(Object.entries(stored).filter(([name]) => name in touched));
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
  await changeStoredRequest(request.id, (now) => {
    assertNotMovedOn(request, { ...now, projectId: firstText(now.projectId, request.projectId) });
    const [current, shown] = [now, request].map((copy) => readFields(copy)[`${prefix}Url`] ?? null);
    if (!isSame(current, shown) && !requestEntries.isKnown(request.id, prefix, current)) {
      throw new Refusal(
        'This file has been changed meanwhile. Please look at it, and choose yours again to replace it.',
      );
    }
    return {
      fields: { ...fields, [`${prefix}UploadedAt`]: serverTimestamp() },
      entries: { [prefix]: stored.fileUrl },
      result: null,
      mark: REPEATABLE,
    };
  });
  return { ...fields, [`${prefix}UploadedAt`]: new Date() };
}
