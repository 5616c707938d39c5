import type { Row } from '@/records/storedRecords';
import type { ClientOutputLevel } from '@/screens/client/shared/documents/documentLinks';
import type { ReleasedFile } from '@/screens/client/shared/outputs/releasedFiles';
import type { IconName } from '@/ui/Icon';
import { formatDayWithYear } from '@/values/deviceTimes';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { toTitleCase } from '@/values/statusWords';
import { toDate } from '@/values/storedTimes';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

export const LEVEL_ICONS: Record<ClientOutputLevel, IconName> = {
  project: 'trello',
  job: 'git-branch',
  task: 'check-square',
};

export const LEVEL_LABELS: Record<ClientOutputLevel, string> = {
  project: 'Project File',
  job: 'Work Phase File',
  task: 'Activity File',
};

/** A released file with the work that it came from, as far as that is known. */
export interface ClientOutputItem extends ReleasedFile {
  project: ClientOutputProjectContext | null;
  job: ClientOutputJobContext | null;
  task: ClientOutputTaskContext | null;
}

/** "5 Mar 2026", as the device writes it. */
export function describeRelease({ releasedAt }: ReleasedFile): string {
  return formatDayWithYear(releasedAt) || 'No date';
}

type ClientOutputProjectContext = ReturnType<typeof buildProjectContext>;
type ClientOutputJobContext = ReturnType<typeof buildJobContext>;
type ClientOutputTaskContext = ReturnType<typeof buildTaskContext>;

export function buildProjectContext(project: Row<'projects'>) {
  return {
    ...describeProgress(project),
    title: firstText(project.title, project.projectName, project.requestTitle, 'Untitled Project'),
    targetCompletionDate: readDay(project.targetCompletionDate),
  };
}

export function buildJobContext(job: Row<'projects/jobs'>) {
  return {
    ...describeProgress(job),
    title: firstText(job.title, job.jobTitle, job.name, 'Untitled Project Task'),
  };
}

export function buildTaskContext(task: Row<'project_schedules'>) {
  return {
    id: task.id,
    title: firstText(task.title, task.name, 'Scheduled Activity'),
    scheduledDate: readDay(task.scheduledDate || task.scheduledFor),
    completedAt: toDate(task.completedAt || task.markCompletedAt),
    statusLabel: toStatusLabel(task.status),
    isComplete:
      normalizeText(task.status) === 'completed' ||
      Boolean(task.completedAt) ||
      normalizeWord(task.completionApprovalStatus) === 'approved',
  };
}

function describeProgress({
  id,
  status,
  progress,
  completionProgress,
}: Row<'projects'> | Row<'projects/jobs'>) {
  return {
    id,
    statusLabel: toStatusLabel(status),
    progress: readNumber(progress) ?? readNumber(completionProgress),
  };
}

/** A day that is stored without a time stays that day in every time zone. */
function readDay(value: unknown): Date | null {
  return typeof value === 'string' ? readClientDate(value) : toDate(value);
}

/** "In Progress". */
function toStatusLabel(status: unknown): string {
  return toTitleCase(firstText(status, 'pending'));
}
