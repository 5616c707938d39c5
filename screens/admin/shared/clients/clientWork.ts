import { isProjectScheduleTask } from '@/services/work/activities/activityRecord';
import { getCompanyScopedCollectionRows } from '@/session/company/companyRows';
import type { Row } from '@/session/reads';
import type { CompanyScope } from '@/session/types';
import { groupBy } from '@/values/groupBy';
import { sortNewestFirst } from '@/values/listOrder';

/** Where a work phase stands that has no place in the order. */
const LAST = 9999;

/** A company's work, as it is stored. */
export interface ClientWork {
  /** The last changed first. */
  projects: Row[];
  /** In their order; those without a place in it come last. */
  jobs: Row[];
  /** Without the older records that stand for a whole project. */
  tasks: Row[];
}

export async function readClientWork(scope: CompanyScope): Promise<ClientWork> {
  const read = (kind: string) => getCompanyScopedCollectionRows(kind, scope);
  const [projects, jobs, schedules] = await Promise.all([
    read('projects'),
    read('jobs'),
    read('project_schedules'),
  ]);
  return {
    projects: sortNewestFirst(projects, ({ updatedAt, createdAt }) => updatedAt || createdAt),
    jobs: jobs.sort((one, other) => (one.sortOrder ?? LAST) - (other.sortOrder ?? LAST)),
    tasks: schedules.filter(isProjectScheduleTask),
  };
}

export function groupByProject(jobs: readonly Row[]): Map<string, Row[]> {
  return groupBy(jobs, ({ projectId }) => projectId);
}
