import { getCompanyScopedCollectionRows, resolveCompanyScope } from '@/company/companyRows';
import type { UserLike } from '@/company/companyScope';
import type { Row } from '@/records/storedRecords';
import { isProjectScheduleTask } from '@/services/work/activities/activityRecord';
import {
  buildScheduledDateTime,
  formatTaskDate,
  formatTaskTime,
} from '@/services/work/activities/activitySchedule';
import { deriveOperationalTaskStatus, type OperationalTaskStatus } from '@/services/work/statusDerivation';
import { toDate, toDateKey } from '@/values/storedTimes';
import { normalizeText, textOrNull } from '@/values/text';

/** What the service catalogue shows of an activity. */
export interface ClientScheduleItem {
  id: string;
  category: string;
  title: string;
  description: string | null;
  /** Both as stored. Formatting them is slow, so `formatItemSchedule` does it only for the rows that are shown. */
  scheduledDate: Date | null;
  scheduledTime: string;
  /** The planned moment, to sort by. */
  scheduledAtMs: number | null;
  /** Ignores reviews and corrections. */
  status: OperationalTaskStatus;
}

/** All activities of a company, unsorted. */
export async function getClientScheduleItems(
  user: UserLike | string,
  companyId?: unknown,
): Promise<ClientScheduleItem[]> {
  const rows = await getCompanyScopedCollectionRows(
    'project_schedules',
    resolveCompanyScope(user, companyId),
  );
  return rows.filter(isProjectScheduleTask).map(toScheduleItem);
}

export function toScheduleItem(row: Row<'project_schedules'>): ClientScheduleItem {
  const { status, scheduledDate, scheduledFor, completedAt, manualStatusOverride } = row;
  const date = toDate(scheduledDate || scheduledFor);
  return {
    id: row.id,
    category: normalizeText(row.category),
    title: normalizeText(row.title),
    description: textOrNull(row.description),
    scheduledDate: date,
    scheduledTime: normalizeText(row.scheduledTime),
    scheduledAtMs: (buildScheduledDateTime(toDateKey(date), row.scheduledTime) ?? date)?.getTime() ?? null,
    status: deriveOperationalTaskStatus({
      status,
      scheduledDate,
      scheduledFor,
      completedAt,
      manualStatusOverride,
    }),
  };
}

/** "5 Mar 2026 - 10:00 AM". */
export function formatItemSchedule({ scheduledDate, scheduledTime }: ClientScheduleItem): string {
  return `${formatTaskDate(scheduledDate)} - ${formatTaskTime(scheduledTime, scheduledDate)}`;
}
