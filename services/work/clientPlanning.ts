import { getProjectTitle } from '@/services/commercial/projects/projectRecord';
import { type NewActivity, storeNewActivity } from '@/services/work/activities/activityPlanning';
import { formatTaskDate } from '@/services/work/activities/activitySchedule';
import { notifyJobStatus, notifyTaskCreated } from '@/services/work/notices/projectNotices';
import { type ProjectSubject, toProjectSubject } from '@/services/work/notices/projectSubject';
import { createWorkPhase, type PhaseWords } from '@/services/work/phases/phasePlanning';
import type { Row } from '@/session/storedRecords';
import { firstText } from '@/values/text';

// Work that is added from a client's workspace. Unlike on a project's own pages the client hears of a new work phase, a
// completed project takes more work, and no status is worked out anew. When the notice fails the record stays; another try
// under the same id sends only what is missing.

export function describeProject(project: Row<'projects'>): ProjectSubject {
  return { ...toProjectSubject(project.id, project), projectTitle: getProjectTitle(project) };
}

export async function addWorkPhase(
  project: Row<'projects'>,
  phase: PhaseWords & { id: string; sortOrder: number },
): Promise<void> {
  const subject = describeProject(project);
  await createWorkPhase({ ...phase, projectId: project.id });
  if (!subject.clientId) return;
  await notifyJobStatus(
    { ...subject, jobId: phase.id, jobTitle: phase.title, statusLabel: 'pending' },
    phase.id,
  );
}

/**
 * `clientUid` names the client whose workspace it is. He owns the activity where the project names nobody, but isn't
 * told of it.
 */
export async function addActivity(
  { project, job, clientUid }: { project: Row<'projects'>; job: Row<'projects/jobs'>; clientUid: string },
  activity: Pick<NewActivity, 'id' | 'title' | 'notes' | 'scheduledDate' | 'scheduledTime'>,
): Promise<void> {
  const { id, title, scheduledDate } = activity;
  const subject = describeProject(project);
  await storeNewActivity({
    ...activity,
    project: {
      ...subject,
      clientId: subject.clientId ?? clientUid,
      companyId: subject.companyId ?? clientUid,
    },
    jobId: job.id,
    jobTitle: firstText(job.title, 'Job'),
    correction: null,
  });
  if (!subject.clientId) return;
  const about = { ...subject, jobId: job.id, taskId: id };
  await notifyTaskCreated(
    { ...about, taskTitle: title, scheduledDateLabel: formatTaskDate(scheduledDate) },
    id,
  );
}
