import { storeSheet } from '@/backend/demo/pdf';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { describeService, type QuotedService } from '@/backend/demo/quotedServices';
import {
  PALM_OIL_STORIES,
  type Quote,
  STEEL_STORIES,
  type Story,
  toRecordIds,
} from '@/backend/demo/requestStories';
import { dayAt, type DemoSubject, type StoreFile } from '@/backend/demo/subject';
import type { Fields } from '@/backend/records';
import { getDefaultProjectBillingSummary } from '@/services/commercial/billing/projectBilling';
import {
  detectMeaningfulQuotationChanges,
  getQuotationSnapshot,
} from '@/services/commercial/quotations/quotationChanges';
import {
  buildQuotationHistoryEntry,
  type QuotationOffer,
  type SupportFile,
  toCommercialFields,
  toRequestFields,
} from '@/services/commercial/quotations/quotationOffer';
import type { QuotationVersionLike } from '@/services/commercial/quotations/quotationRecord';
import {
  applyProjectLinkToLatestApprovedQuotationHistory,
  applyQuotationDecisionToLatestHistory,
  type QuotationAnswer,
} from '@/services/commercial/quotations/quotationVersions';
import { toQuotationDecisionFields } from '@/services/commercial/quotations/storedAnswers';
import { RECURRENCE_SETTINGS, RECURRING_CYCLE_TRACKING } from '@/services/commercial/renewals/recurrence';
import {
  getAdminCreatedRequestFields,
  getClientCreatedRequestFields,
} from '@/services/commercial/requests/requestStatus';
import { buildRequestTypeWriteFields } from '@/services/commercial/requests/requestTypes';
import { formatShortDate } from '@/values/dateLabels';
import { readRecordShape } from '@/values/recordShape';
import { toUtcDay } from '@/values/storedTimes';

const { superAdmin, founder, restrictedMember, otherFounder } = DEMO_PEOPLE;

const COMPANIES = [
  { name: 'Delta Palm Foods', owner: founder, stories: PALM_OIL_STORIES },
  { name: 'Lagoon Steel Works', owner: otherFounder, stories: STEEL_STORIES },
];

/** Requests in every state, with the quotations that were sent and the projects that came of them. */
export const requests: DemoSubject = async (now, storeFile) => {
  const records = listRequests(now, storeFile).map(describe);
  return Object.assign({}, ...(await Promise.all(records))) as Record<string, Fields>;
};

export function listRequests(now: Date, storeFile: StoreFile): DemoRequest[] {
  return COMPANIES.flatMap((company) =>
    company.stories.map((story, index) => {
      const at = (day: number, time = '11:30') => dayAt(now, day, time).toDate();
      const raisedAt = at(story.day, '08:40');
      const date = toUtcDay(raisedAt).replaceAll('-', '');
      return {
        ...story,
        ...toRecordIds(story.id),
        begun: (story.quotes?.at(-1)?.day ?? story.day) + 4,
        code: `REQ-${date}-${1000 + ((index * 1597) % 9000)}`,
        company: company.name,
        companyId: company.owner.uid,
        author: story.isByMember ? restrictedMember : company.owner,
        offered: describeService(story.service, story.site),
        raisedAt,
        at,
        storeFile,
      };
    }),
  );
}

/** A story with its company and whatever else its records need. */
export interface DemoRequest extends Story {
  requestId: string;
  projectId: string;
  /** The day on which it became a project, if it did. */
  begun: number;
  code: string;
  company: string;
  companyId: string;
  author: { uid: string; email: string; fullName: string; phoneNumber: string };
  offered: QuotedService;
  raisedAt: Date;
  at: (day: number, time?: string) => Date;
  storeFile: StoreFile;
}

async function describe(story: DemoRequest): Promise<Record<string, Fields>> {
  const path = `project_requests/${story.requestId}`;
  const request = await describeRequest(story);
  const { quotes = [], draftAmount } = story;
  if (draftAmount) {
    const draft = await makeOffer(story, { day: story.day + 2, amount: draftAmount });
    return {
      [path]: { ...request, ...toRequestFields(draft), remainingDays: countDaysToTarget(story) },
      [`${path}/commercial/private`]: { ...toDraftFields(draft), updatedAt: story.at(story.day + 2) },
    };
  }
  const latest = quotes.at(-1);
  if (!latest) return { [path]: request };

  const offers = await Promise.all(quotes.map((quote) => makeOffer(story, quote)));
  const offer = offers.at(-1)!;
  const sentAt = story.at(latest.day);
  const answered = latest.answer && answeredAt(story, latest);
  const quoted: Fields = {
    ...request,
    ...toRequestFields(offer),
    quotationStatus: 'sent',
    quotationSentAt: sentAt,
    lastQuotationSentAt: sentAt,
    quotationSendCount: quotes.length,
    lastSentQuotationDocumentId: offer.document?.id ?? null,
    quotationHistory: describeHistory(story, request, offers),
    remainingDays: countDaysToTarget(story),
    ...(answered && {
      ...toQuotationDecisionFields(toAnswer(story, latest), answered),
      ...(!isProject(story) && { updatedAt: answered }),
    }),
    status: story.status,
  };
  return {
    [path]: quoted,
    [`${path}/commercial/private`]: {
      ...toDraftFields(offer),
      ...toCommercialFields(offer),
      quotationDocumentUpdatedAt: sentAt,
      updatedAt: sentAt,
    },
    ...(isProject(story) && makeProject(story, path, quoted)),
  };
}

async function describeRequest(story: DemoRequest): Promise<Fields> {
  const { author, at, day } = story;
  const [start, end] = [at(day + 14, '12:00'), at(day + 44, '12:00')];
  const lastDay = story.finished ?? story.quotes?.at(-1)?.day ?? Math.min(day + 1, -1);
  return {
    requestCode: story.code,
    companyId: story.companyId,
    clientId: author.uid,
    clientEmail: author.email,
    ...(story.proposedBecause
      ? {
          ...getAdminCreatedRequestFields(superAdmin.uid),
          clientName: author.fullName,
          companyName: story.company,
          recurringReason: story.proposedBecause,
          source: 'admin_app',
        }
      : { ...getClientCreatedRequestFields(author.uid), source: 'client_app' }),
    ...buildRequestTypeWriteFields({ selectedRequestType: story.offered.type }),
    title: story.title,
    description: story.description,
    documents: await Promise.all((story.files ?? []).map((name) => attachFile(story, name))),
    startDate: start,
    endDate: end,
    preferredStartDateLabel: formatShortDate(start),
    preferredEndDateLabel: formatShortDate(end),
    status: story.status,
    progress: 0,
    isClientEditable: story.status === 'submitted',
    quotationAmount: '',
    quotationCurrency: 'NGN',
    quotationStatus: '',
    remainingDays: null,
    ...readRecordShape({ ...RECURRENCE_SETTINGS, ...RECURRING_CYCLE_TRACKING }, {}),
    recurrenceStatus: 'not_recurring',
    ...story.fields,
    ...(story.fields?.recurrenceEnabled === true && {
      recurringPlanId: story.requestId,
      recurrenceStartDate: toUtcDay(start),
    }),
    createdAt: story.raisedAt,
    updatedAt: at(lastDay, '16:20'),
  };
}

async function attachFile(story: DemoRequest, name: string) {
  const folder = `request-attachments/${story.author.uid}/${story.code}`;
  const { storagePath, url, size } = await storeSheet(
    story.storeFile,
    { folder, time: story.raisedAt, fileName: name },
    {
      sender: story.company,
      title: name.replace('.pdf', ''),
      parts: [[story.title, story.description]],
    },
  );
  return {
    name,
    uri: '',
    mimeType: 'application/pdf',
    size,
    downloadURL: url,
    fileUrl: url,
    storagePath,
  };
}

async function makeOffer(
  story: DemoRequest,
  { day, amount, changes = '', why = '', scopeFile, planFile }: Quote,
): Promise<QuotationOffer> {
  const { offered, code, at } = story;
  const madeAt = at(day, '10:15');
  const name = `${changes ? 'Revised quotation' : 'Quotation'} ${code}`;
  const fileName = `${name}.pdf`;
  const { storagePath, url } = await storeSheet(story.storeFile, toUpload(story, madeAt, fileName), {
    title: name,
    parts: [
      [story.title, `For ${story.company}, ${formatShortDate(madeAt)}. Valid for 30 days.`],
      ['Scope', offered.scope],
      ['How we go about it', offered.plan],
      ...(changes ? [['Changed since the last quotation', changes] as [string, string]] : []),
      [
        'Total',
        `NGN ${amount.toLocaleString('en-US')} without VAT, for about ${offered.weeks} weeks of work.`,
      ],
    ],
  });
  return {
    adjustedTitle: '',
    scopeSummary: offered.scope,
    scopeSummaryFile: await attachSupportFile(story, madeAt, 'scope_summary', scopeFile, offered.scope),
    executionPlan: offered.plan,
    executionPlanFile: await attachSupportFile(story, madeAt, 'execution_plan', planFile, offered.plan),
    changeSummary: changes,
    whyChanged: why,
    amount: String(amount),
    currency: 'NGN',
    estimatedDuration: `${offered.weeks} weeks`,
    targetCompletionDate: at(day + countDaysToTarget(story), '12:00'),
    document: {
      id: `quotation_${madeAt.getTime()}`,
      fileName,
      title: name,
      fileUrl: url,
      storagePath,
    },
    sentBy: superAdmin.uid,
    sentByName: superAdmin.fullName,
  };
}

/** From the day on which a quotation is saved, when they are counted and stored. */
function countDaysToTarget({ offered }: DemoRequest): number {
  return 14 + offered.weeks * 7;
}

async function attachSupportFile(
  story: DemoRequest,
  uploadedAt: Date,
  fileType: 'scope_summary' | 'execution_plan',
  name: string | undefined,
  text: string,
): Promise<SupportFile | null> {
  if (!name) return null;
  const { storagePath, url } = await storeSheet(story.storeFile, toUpload(story, uploadedAt, name), {
    title: name.replace('.pdf', ''),
    parts: [[story.title, text]],
  });
  return { name, url, storagePath, uploadedAt, uploadedBy: superAdmin.uid, fileType };
}

/** Files of one quotation go into one folder. */
function toUpload({ requestId }: DemoRequest, time: Date, fileName: string) {
  return { folder: `quotation-documents/${requestId}`, time, fileName };
}

/** The versions as they were sent, each with the answer that the client gave. */
function describeHistory(
  story: DemoRequest,
  request: Fields,
  offers: QuotationOffer[],
): QuotationVersionLike[] {
  return (story.quotes ?? []).reduce<QuotationVersionLike[]>((history, quote, index) => {
    const version = buildQuotationHistoryEntry(offers[index]!, index + 1, story.at(quote.day));
    const { changedFields } = detectMeaningfulQuotationChanges({
      currentDraft: version,
      latestSentVersion: history.at(-1),
      fallbackSentSnapshot: getQuotationSnapshot(request),
    });
    const longer = [...history, { ...version, changedFields }];
    return quote.answer
      ? applyQuotationDecisionToLatestHistory(longer, toAnswer(story, quote), answeredAt(story, quote))
      : longer;
  }, []);
}

export function toAnswer({ author }: DemoRequest, { answer, said }: Quote): QuotationAnswer {
  return {
    status: answer!,
    ...(answer === 'approved' ? { note: said } : { reason: said }),
    decidedBy: author.uid,
    decidedByName: author.fullName,
  };
}

export function answeredAt({ at }: DemoRequest, { day }: Quote): Date {
  return at(Math.min(day + 2, -1), '16:05');
}

/** The package as it was last prepared, whether or not it was sent. */
function toDraftFields({ amount, currency, document }: QuotationOffer): Fields {
  return {
    quotationAmount: amount,
    estimatedCost: amount,
    quotationCurrency: currency,
    quotationDraftDocumentId: document!.id,
    quotationDraftDocumentName: document!.fileName,
    quotationDraftDocumentUrl: document!.fileUrl,
    quotationDraftDocumentStoragePath: document!.storagePath,
  };
}

export function isProject({ status }: Story): boolean {
  return status === 'converted_to_project' || status === 'completed';
}

/** The project, and the request again, now with its link to the project. */
function makeProject(story: DemoRequest, path: string, request: Fields): Record<string, Fields> {
  const { requestId, projectId } = story;
  const begun = story.at(story.begun);
  const end = story.finished === undefined ? null : story.at(story.finished, '16:20');
  const status = end ? 'completed' : 'active';
  const recurrence = Object.keys({ ...RECURRENCE_SETTINGS, ...RECURRING_CYCLE_TRACKING });
  return {
    [path]: {
      ...request,
      linkedProjectStatus: status,
      convertedToProject: true,
      projectId,
      linkedProjectId: projectId,
      quotationHistory: applyProjectLinkToLatestApprovedQuotationHistory(request.quotationHistory, {
        projectId,
      }),
      convertedToProjectAt: begun,
      activatedAt: begun,
      activatedBy: superAdmin.uid,
      completedAt: end,
    },
    [`projects/${projectId}`]: {
      companyId: story.companyId,
      clientId: story.author.uid,
      requestId,
      title: story.title,
      requestTitle: story.title,
      requestType: story.offered.type,
      category: story.offered.type,
      description: story.description,
      clientName: story.author.fullName,
      companyName: story.company,
      scopeSummary: story.offered.scope,
      executionPlan: story.offered.plan,
      estimatedDuration: request.estimatedDuration,
      adminNotes: '',
      changeSummary: request.changeSummary,
      whyChanged: request.whyChanged,
      quotationAmount: request.quotationAmount,
      quotationCurrency: request.quotationCurrency,
      estimatedCost: request.estimatedCost,
      billing: getDefaultProjectBillingSummary(),
      targetCompletionDate: request.targetCompletionDate,
      remainingDays: request.remainingDays,
      status,
      projectStatus: status,
      approvalStatus: 'approved_by_client',
      requestOrigin: request.requestOrigin,
      clientRequestAcceptanceStatus: request.clientRequestAcceptanceStatus,
      ...Object.fromEntries(recurrence.map((field) => [field, request[field]])),
      createdAt: begun,
      activatedAt: begun,
      activatedBy: superAdmin.uid,
      completedAt: end,
      closeoutStatus: status,
      updatedAt: end ?? begun,
    },
  };
}
