import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { getClientProjectStatus, isClientProjectActive } from '@/services/commercial/projects/projectRecord';
import type { NoticeLike } from '@/services/work/notices/noticeRecords';
import type { Row } from '@/session/storedRecords';
import { normalizeWord } from '@/values/text';

/** Activities count only when they belong to one of the company's projects. */
export interface ClientExperienceMetrics {
  totalProjects: number;
  activeProjects: number;
  completedProjects: number;
  totalTasks: number;
  completedTasks: number;
  currentTasks: number;
  overdueTasks: number;
  pendingRequests: number;
  unreadNotifications: number;
  documents: number;
  openConcerns: number;
}

export function getClientExperienceMetrics(data: {
  projectSummaries: readonly ClientProjectSummary[];
  requests: readonly Row<'project_requests'>[];
  notifications: readonly Row<'client_notifications'>[];
  documents: readonly Row<'client_documents'>[];
  concerns: readonly Row<'client_concerns'>[];
}): ClientExperienceMetrics {
  const projects = data.projectSummaries.map(({ project }) => project);
  const sum = (countIn: (summary: ClientProjectSummary) => number) =>
    data.projectSummaries.reduce((total, summary) => total + countIn(summary), 0);
  return {
    totalProjects: projects.length,
    activeProjects: projects.filter(isClientProjectActive).length,
    completedProjects: projects.filter((project) => getClientProjectStatus(project) === 'completed').length,
    totalTasks: sum(({ tasks }) => tasks.length),
    completedTasks: sum(({ completedTasks }) => completedTasks),
    currentTasks: sum(({ currentTasks }) => currentTasks),
    overdueTasks: sum(({ overdueTasks }) => overdueTasks),
    pendingRequests: countOpen(data.requests, ['completed', 'cancelled']),
    unreadNotifications: countUnreadNotifications(data.notifications),
    documents: data.documents.length,
    openConcerns: countOpen(data.concerns, ['resolved', 'closed']),
  };
}

/**
 * Counts every stored notice by its field `read` alone. The home page's bell leaves out duplicates and also goes by
 * `isRead`.
 */
export function countUnreadNotifications(notices: readonly NoticeLike[]): number {
  return notices.filter((notice) => !notice.read).length;
}

function countOpen(rows: readonly { status?: unknown }[], ended: readonly string[]): number {
  return rows.filter((row) => !ended.includes(normalizeWord(row.status))).length;
}
