import { type AdminBillingBucket, getAdminBillingBucket } from '@/services/commercial/billing/billingLabels';
import { getProjectBillingCommercialRecord } from '@/services/commercial/billing/billingRecords';
import {
  getBillingLastActionMs,
  isInvoiceIssued,
  isPaymentOverdue,
  normalizeProjectBillingSummary,
  type ProjectBillingPreferences,
  type ProjectBillingSummary,
} from '@/services/commercial/billing/projectBilling';
import type { ProjectCommercial } from '@/services/commercial/billing/projectCommercial';
import { getProjectTitle, type ProjectLike } from '@/services/commercial/projects/projectRecord';
import { codeOf } from '@/session/errors';
import { recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import type { Row } from '@/session/storedRecords';
import { drawId } from '@/session/writes';
import { type Loosely, readFields } from '@/values/recordShape';
import { mapSideBySide } from '@/values/sideBySide';
import { firstText, textOrNull } from '@/values/text';

// Numbers, amounts and due dates lie in one protected record for each project, and no query finds those. So the
// dashboard opens with the records that its counts and its first page need, and reads the others behind them.

export const PAGE_SIZE = 20;
/** The reads behind the open page take turns, so that it goes on answering. */
const READS_BEHIND = 50;

export interface BillingDashboardRow {
  projectId: string;
  requestId: string | null;
  projectTitle: string;
  clientName: string;
  companyName: string | null;
  projectStatus: string;
  /** The stored key, like "30_days". */
  paymentTerms: string | null;
  /** Without its history. */
  summary: ProjectBillingSummary;
  lastBillingActionAtMs: number;
  /** Undefined until it has been read; null when there is none, or it is refused. */
  record: ProjectCommercial | null | undefined;
  bucket: AdminBillingBucket;
  isOverdue: boolean;
}

export interface BillingDashboard {
  /** Another one at each load. */
  loadId: string;
  /** The latest billing step first. */
  rows: BillingDashboardRow[];
}

export async function loadBillingDashboard(): Promise<BillingDashboard> {
  const projects = await readRecords(recordsIn('projects'));
  const rows = projects
    // As it is stored: a summary that has been read counts as enabled without saying so.
    .filter((project) => getStoredBilling(project).enabled === true)
    .map(buildBillingRow)
    .sort((one, other) => other.lastBillingActionAtMs - one.lastBillingActionAtMs);
  const mayBeOverdue = (row: BillingDashboardRow) =>
    isInvoiceIssued(row.summary) && row.bucket !== 'payment_received';
  const opened = rows.map(async (row, place) =>
    place < PAGE_SIZE || mayBeOverdue(row) ? addRecord(row) : row,
  );
  return { loadId: drawId(), rows: await Promise.all(opened) };
}

export function lacksRecord(row: BillingDashboardRow): boolean {
  return row.record === undefined;
}

/** The same rows, each with its record. */
export function addMissingRecords(rows: readonly BillingDashboardRow[]): Promise<BillingDashboardRow[]> {
  return mapSideBySide(rows, READS_BEHIND, async (row) => (lacksRecord(row) ? addRecord(row) : row));
}

/** Without a network the load fails: a dashboard without due dates would say that nothing is overdue. */
function readCommercial(projectId: string): Promise<ProjectCommercial | null> {
  return getProjectBillingCommercialRecord(projectId).catch((error: unknown) => {
    if (codeOf(error) === 'unavailable') throw error;
    return null;
  });
}

function getStoredBilling({ billing }: ProjectLike): Loosely<ProjectBillingSummary> {
  return readFields(billing);
}

function buildBillingRow(project: Row<'projects'>): BillingDashboardRow {
  const preferences: Loosely<ProjectBillingPreferences> = readFields(project.billingPreferences);
  const summary = normalizeProjectBillingSummary({ ...getStoredBilling(project), history: null });
  return {
    projectId: project.id,
    requestId: textOrNull(project.requestId),
    projectTitle: getProjectTitle(project),
    clientName: firstText(project.clientName, 'Unknown Client'),
    companyName: textOrNull(project.companyName),
    projectStatus: firstText(project.status, project.projectStatus),
    paymentTerms: textOrNull(preferences.paymentTerms),
    summary,
    lastBillingActionAtMs: getBillingLastActionMs(summary),
    record: undefined,
    bucket: getAdminBillingBucket(summary),
    isOverdue: false,
  };
}

async function addRecord(row: BillingDashboardRow): Promise<BillingDashboardRow> {
  const record = await readCommercial(row.projectId);
  const due = record?.invoiceDueDate;
  return {
    ...row,
    record,
    bucket: getAdminBillingBucket(row.summary, due),
    isOverdue: isPaymentOverdue(row.summary, due),
  };
}
