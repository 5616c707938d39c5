import type { ChartBucket, DashboardTimelineRecord } from '@/screens/admin/dashboard/data/dashboardItems';
import { ACCENTS, type Accent } from '@/screens/admin/dashboard/palette';
import type { OperationalProjectStatus } from '@/services/work/statusDerivation';
import { toMillisFromJson } from '@/values/storedTimes';

/** The categories of each chart, in display order. */
const BUCKETS = {
  request: {
    Submitted: 'blue',
    Review: 'purple',
    Awaiting: 'amber',
    Approved: 'green',
    Declined: 'red',
    Cancelled: 'grey',
  },
  project: { Active: 'green', Completed: 'brightGreen', Overdue: 'red', Pending: 'amber' },
  document: { Quotations: 'purple', Reports: 'blue', Certificates: 'green', Other: 'amber' },
} as const satisfies Record<string, Record<string, Accent>>;

export type ChartEntity = keyof typeof BUCKETS;

const REQUEST_STAGES = Object.entries({
  Review: ['under_review', 'pending_review', 'client_revision_requested'],
  Awaiting: ['quotation_sent', 'awaiting_client_approval'],
  Approved: ['approved_by_client', 'approved', 'active', 'converted_to_project'],
  Declined: ['declined', 'rejected'],
  Cancelled: ['cancelled', 'canceled'],
});

/** Returns the request's stage in the chart. Any status without a stage of its own, even "completed", counts as "Submitted". */
export function getRequestBucket(displayStatus: string): string {
  return REQUEST_STAGES.find(([, statuses]) => statuses.includes(displayStatus))?.[0] ?? 'Submitted';
}

const PROJECT_STAGES: Partial<Record<OperationalProjectStatus, keyof (typeof BUCKETS)['project']>> = {
  active: 'Active',
  in_progress: 'Active',
  in_review: 'Active',
  correction_open: 'Active',
  overdue: 'Overdue',
  awaiting_completion_report: 'Pending',
  on_hold: 'Pending',
  completed: 'Completed',
};

/** Returns an empty string for cancelled and archived projects, which the chart leaves out. */
export function getProjectBucket(status: OperationalProjectStatus): string {
  return PROJECT_STAGES[status] ?? '';
}

export function getConcernBucket(status: string): string {
  return ['resolved', 'closed', 'completed'].includes(status) ? 'Resolved' : 'Open';
}

export function getDocumentTypeLabel(kind: string): string {
  if (/quotation|quote|proposal/.test(kind)) return 'Quotations';
  if (kind.includes('report')) return 'Reports';
  return kind.includes('cert') ? 'Certificates' : 'Other';
}

export function countBuckets(
  records: readonly DashboardTimelineRecord[],
  entity: ChartEntity,
): ChartBucket[] {
  const own = records.filter((record) => record.entity === entity);
  return Object.entries<Accent>(BUCKETS[entity]).map(([label, accent]) => ({
    label,
    value: countIn(own, label),
    color: ACCENTS[accent].color,
  }));
}

export function countIn(records: readonly DashboardTimelineRecord[], ...buckets: string[]): number {
  return records.filter(({ bucket }) => buckets.includes(bucket)).length;
}

/** Returns the first valid time among the candidates, in epoch milliseconds. */
export function extractDateMs(...candidates: unknown[]): number | null {
  for (const candidate of candidates) {
    const time = toMillisFromJson(candidate);
    if (time) return time;
  }
  return null;
}
