import type { Row } from '@/records/storedRecords';
import type { IconName } from '@/ui/Icon';
import { readNumber } from '@/values/recordShape';
import { readClientDate } from '@/values/shownDates';
import { toTitleCase } from '@/values/statusWords';
import { toDate } from '@/values/storedTimes';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

export type ClientOutputLevel = 'project' | 'job' | 'task';

export const LEVEL_ICONS: Record<ClientOutputLevel, IconName> = {
  project: 'trello',
  job: 'git-branch',
  task: 'check-square',
};

/** One deliverable that was released to a client company. */
export interface ClientOutputItem {
  id: string;
  /** The ids of the duplicates that were dropped in favour of this one: notices may name those too. */
  otherIds: string[];
  title: string;
  subtitle: string;
  description: string | null;
  level: ClientOutputLevel;
  source: 'client_document' | 'task_report' | 'project_completion';
  fileName: string;
  fileType: string | null;
  url: string;
  requestId: string | null;
  projectId: string | null;
  jobId: string | null;
  taskId: string | null;
  createdAtLabel: string;
  /** In milliseconds; 0 without a time. */
  sortTime: number;
  category: string | null;
  statusLabel: 'Released' | 'Approved & Released';
  project: ClientOutputProjectContext | null;
  job: ClientOutputJobContext | null;
  task: ClientOutputTaskContext | null;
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
