import type { JobDetails } from '@/screens/admin/job-details/jobDetailsData';
import type { CORRECTED_STATUSES, NewActivity } from '@/services/work/activities/activityPlanning';
import {
  buildScheduledDateTime,
  normalizeTaskTimeInput,
  TRACKER_DEFAULT_TIME,
} from '@/services/work/activities/activitySchedule';
import type { AlertText } from '@/shell/dialogs';

export interface NewActivityEntries {
  title: string;
  notes: string;
  /** YYYY-MM-DD. */
  date: string;
  time: string;
  /** Without it the status and the reason below don't count. */
  isCorrected: boolean;
  status: (typeof CORRECTED_STATUSES)[number];
  reason: string;
}

export const NO_ENTRIES: NewActivityEntries = {
  title: '',
  notes: '',
  date: '',
  time: TRACKER_DEFAULT_TIME,
  isCorrected: false,
  status: 'scheduled',
  reason: '',
};

type Entered = Pick<NewActivity, 'title' | 'notes' | 'scheduledDate' | 'scheduledTime' | 'correction'>;

/** What the entries say, or the first reason why there can be no such activity. */
export function readNewActivity(
  entries: NewActivityEntries,
  { project, isProjectCompleted }: Pick<JobDetails, 'project' | 'isProjectCompleted'>,
): { entered: Entered } | { refusal: AlertText } {
  const refuse = (...refusal: AlertText) => ({ refusal });
  const [title, notes, reason] = [entries.title.trim(), entries.notes.trim(), entries.reason.trim()];
  const scheduledTime = normalizeTaskTimeInput(entries.time);
  const scheduledDate = buildScheduledDateTime(entries.date, scheduledTime);

  if (isProjectCompleted) {
    return refuse(
      'Project already completed',
      'Completed projects are locked from new operational Activities.',
    );
  }
  if (!project.clientId) {
    return refuse(
      'Missing client link',
      'This project is missing a valid client connection. Reload this page and try again.',
    );
  }
  if (!title)
    return refuse('Activity title required', 'Enter an Activity title before creating the Activity.');
  if (!entries.date) return refuse('Date required', 'Pick a scheduled date for this Activity.');
  if (!scheduledDate)
    return refuse('Invalid schedule', 'Use a valid date like 2026-03-28 and time like 10:00 AM.');
  if (entries.isCorrected && !reason) {
    return refuse('Override reason required', 'Enter a reason when using manual status correction.');
  }
  const correction = entries.isCorrected ? { status: entries.status, reason } : null;
  return { entered: { title, notes, scheduledDate, scheduledTime, correction } };
}
