import type { Row } from '@/records/storedRecords';
import type { ClientProjectSummary } from '@/screens/client/shared/experience/projectSummaries';
import { getClientProjectStatus, isClientProjectActive } from '@/services/commercial/projects/projectRecord';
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
  documents: number;
  openConcerns: number;
}

export function getClientExperienceMetrics(data: {
  projectSummaries: readonly ClientProjectSummary[];
  requests: readonly Row<'project_requests'>[];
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
    documents: data.documents.length,
    openConcerns: countOpen(data.concerns, ['resolved', 'closed']),
  };
}

function countOpen(rows: readonly { status?: unknown }[], ended: readonly string[]): number {
  return rows.filter((row) => !ended.includes(normalizeWord(row.status))).length;
}
