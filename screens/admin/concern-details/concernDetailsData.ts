import { type ClientDirectoryEntry, getVisibleClientDirectory } from '@/company/managedAccounts';
import { readRecord } from '@/records/reads';
import { type ClientConcern, normalizeConcern } from '@/services/work/concerns/concernRecord';
import { firstText } from '@/values/text';

export interface ConcernDetails {
  concern: ClientConcern;
  /** Comes from the directory, which leaves out contact details that the administrator may not see. */
  client: ClientDirectoryEntry | null;
}

export async function loadConcernDetails(id: string): Promise<ConcernDetails | null> {
  const row = await readRecord(`client_concerns/${id}`);
  if (!row) return null;
  const concern = normalizeConcern(row);
  // Without an id the directory would list every client.
  return { concern, client: concern.clientId ? await findClient(concern.clientId) : null };
}

async function findClient(uid: string) {
  try {
    return (await getVisibleClientDirectory(uid)).clients[0] ?? null;
  } catch (error) {
    console.warn('Load client details error:', error);
    return null;
  }
}

export function getClientPrimary(client: ClientDirectoryEntry | null): string {
  return firstText(client?.companyName, client?.fullName, client?.email, 'Client');
}

/** The most specific piece of work that the concern is about, or null when it is about none. */
export function getScopeLabel(concern: ClientConcern): string | null {
  const { projectId, jobId, taskId, projectTitle, jobTitle, taskTitle } = concern;
  if (taskTitle) return `Activity: ${taskTitle}`;
  if (jobTitle) return `Project Task: ${jobTitle}`;
  return firstText(projectTitle, projectId, jobId, taskId) ? `Project: ${projectTitle || projectId}` : null;
}
