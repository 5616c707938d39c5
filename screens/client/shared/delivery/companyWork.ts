import { type CommercialViewer, sanitizeRequestForAccess } from '@/company/access/commercialAccess';
import { getCompanyScopedCollectionRows } from '@/company/companyRows';
import type { CompanyScope } from '@/company/companyScope';
import type { Row } from '@/records/storedRecords';
import { isProjectScheduleTask } from '@/services/work/activities/activityRecord';
import { sortJobsByOrder, sortTasksBySchedule } from '@/services/work/planOrder';

/**
 * Reads the activities of a project or work phase, in planned order. The rows contain staff remarks and unreleased evidence, which
 * clients must never see.
 */
export async function readActivitiesOf(
  work: { projectId: string } | { jobId: string },
  scope: CompanyScope,
): Promise<Row<'project_schedules'>[]> {
  const rows = await getCompanyScopedCollectionRows('project_schedules', scope, work);
  return sortTasksBySchedule(rows.filter(isProjectScheduleTask));
}

/**
 * Reads a project and its work phases, in order. Leaves out fields that this member isn't allowed to see. `project` is null if the
 * company has no such project.
 */
export async function readProjectWithPhases(
  projectId: string,
  scope: CompanyScope,
  profile: CommercialViewer | null,
): Promise<{ project: Row<'projects'> | null; jobs: Row<'projects/jobs'>[] }> {
  const [[project], jobs] = await Promise.all([
    getCompanyScopedCollectionRows('projects', scope, { id: projectId }),
    getCompanyScopedCollectionRows('jobs', scope, { projectId }),
  ]);
  return {
    project: project ? sanitizeRequestForAccess(project, profile) : null,
    jobs: sortJobsByOrder(jobs),
  };
}
