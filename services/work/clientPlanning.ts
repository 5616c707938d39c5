import type { Row } from '@/records/storedRecords';
import { getProjectTitle } from '@/services/commercial/projects/projectRecord';
import type { ClientNoticeInput } from '@/services/communication/notices/clientNotice';
import { prepareClientNotification } from '@/services/communication/notices/prepareClientNotification';
import { type NewActivity, storeNewActivity } from '@/services/work/activities/activityPlanning';
import { formatTaskDate } from '@/services/work/activities/activitySchedule';
import { createWorkPhase, type NewPhase, prepareEditNotice } from '@/services/work/phases/phasePlanning';
import { buildNewPhaseNotice, buildTaskCreatedNotice } from '@/services/work/projectNotices';
import { type ProjectSubject, toProjectSubject } from '@/services/work/projectSubject';
import { firstText } from '@/values/text';

// Lets administrators add work phases and activities from a client's workspace. A work phase that is added here notifies the
// client. A work phase that is added on the project's own page doesn't.

export function toTitledProjectSubject(project: Row<'projects'>): ProjectSubject {
  return { ...toProjectSubject(project.id, project), projectTitle: getProjectTitle(project) };
}

export function addWorkPhase(project: Row<'projects'>, phase: Omit<NewPhase, 'projectId'>): Promise<void> {
  const { id: jobId, title: jobTitle } = phase;
  const subject = toTitledProjectSubject(project);
  return createWorkPhase(
    { ...phase, projectId: project.id },
    {
      notice: prepare(buildNewPhaseNotice({ ...subject, jobId, jobTitle })),
      editNotice: prepareEditNotice(subject, jobTitle),
    },
  );
}

/**
 * Adds an activity to a project. If the project has no client, the activity belongs to the client whose workspace is open
 * (`clientUid`), and nobody is notified.
 */
export function addActivity(
  { project, job, clientUid }: { project: Row<'projects'>; job: Row<'projects/jobs'>; clientUid: string },
  activity: Pick<NewActivity, 'id' | 'known' | 'title' | 'notes' | 'scheduledDate' | 'scheduledTime'>,
): Promise<void> {
  const { id: taskId, title: taskTitle, scheduledDate } = activity;
  const subject = toTitledProjectSubject(project);
  const scheduledDateLabel = formatTaskDate(scheduledDate);
  const about = { ...subject, jobId: job.id, taskId, taskTitle, scheduledDateLabel };
  const owner = {
    clientId: subject.clientId ?? clientUid,
    companyId: subject.companyId ?? clientUid,
  };
  return storeNewActivity(
    {
      ...activity,
      project: { ...subject, ...owner },
      jobId: job.id,
      jobTitle: firstText(job.title, 'Job'),
      correction: null,
    },
    prepare(buildTaskCreatedNotice(about)),
  );
}

function prepare(notice: ClientNoticeInput) {
  return notice.clientId ? prepareClientNotification(notice) : null;
}
