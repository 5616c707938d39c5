import { collection } from 'firebase/firestore';
import { type AdminBillingBucket, getAdminBillingBucket } from '@/services/commercial/billing/billingLabels';
import { getProjectBillingCommercialRecord } from '@/services/commercial/billing/billingRecords';
import {
  getBillingLastActionMs,
  isInvoiceIssued,
  isPaymentOverdue,
  normalizeProjectBillingSummary,
  type ProjectBillingSummary,
} from '@/services/commercial/billing/projectBilling';
import type { ProjectCommercial } from '@/services/commercial/billing/projectCommercial';
import { getProjectTitle } from '@/services/commercial/projects/projectRecord';
import { db } from '@/session/backend';
import { codeOf } from '@/session/errors';
import { readRecords, type Row } from '@/session/reads';
import { drawId } from '@/session/writes';
import { mapSideBySide } from '@/values/sideBySide';
import { firstText, textOrNull } from '@/values/text';

// Numbers, amounts and due dates lie in one protected record for each project, and no query finds those. So the
// dashboard opens with the records that its counts and its first page need, and reads the others behind them.

export const PAGE_SIZE = 20;
/** More reads side by side are no quicker, and would keep the page from answering. */
const READS_AT_ONCE = 100;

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
  const projects = await readRecords(collection(db, 'projects'));
  const rows = projects
    // As it is stored: a summary that has been read counts as enabled without saying so.
    .filter((project) => project.billing?.enabled === true)
    .map(buildBillingRow)
    .sort((one, other) => other.lastBillingActionAtMs - one.lastBillingActionAtMs);
  const mayBeOverdue = (row: BillingDashboardRow) =>
    isInvoiceIssued(row.summary) && row.bucket !== 'payment_received';
  return {
    loadId: drawId(),
    rows: await addCommercialRecords(rows, (row, place) => place < PAGE_SIZE || mayBeOverdue(row)),
  };
}

export function lacksRecord(row: BillingDashboardRow): boolean {
  return row.record === undefined;
}

/** The same rows, those that are wanted with their records. */
export function addCommercialRecords(
  rows: readonly BillingDashboardRow[],
  isWanted: (row: BillingDashboardRow, place: number) => boolean,
): Promise<BillingDashboardRow[]> {
  const wanted = new Set(rows.filter(isWanted));
  return mapSideBySide(rows, READS_AT_ONCE, async (row) =>
    wanted.has(row) ? withRecord(row, await readCommercial(row.projectId)) : row,
  );
}

/** Without a network the load fails: a dashboard without due dates would say that nothing is overdue. */
function readCommercial(projectId: string): Promise<ProjectCommercial | null> {
  return getProjectBillingCommercialRecord(projectId).catch((error: unknown) => {
    if (codeOf(error) === 'unavailable') throw error;
    return null;
  });
}

function buildBillingRow(project: Row): BillingDashboardRow {
  const summary = normalizeProjectBillingSummary({ ...project.billing, history: null });
  return {
    projectId: project.id,
    requestId: textOrNull(project.requestId),
    projectTitle: getProjectTitle(project),
    clientName: firstText(project.clientName, 'Unknown Client'),
    companyName: textOrNull(project.companyName),
    projectStatus: firstText(project.status, project.projectStatus),
    paymentTerms: textOrNull(project.billingPreferences?.paymentTerms),
    summary,
    lastBillingActionAtMs: getBillingLastActionMs(summary),
    record: undefined,
    bucket: getAdminBillingBucket(summary),
    isOverdue: false,
  };
}

function withRecord(row: BillingDashboardRow, record: ProjectCommercial | null): BillingDashboardRow {
  const due = record?.invoiceDueDate;
  return {
    ...row,
    record,
    bucket: getAdminBillingBucket(row.summary, due),
    isOverdue: isPaymentOverdue(row.summary, due),
  };
}
