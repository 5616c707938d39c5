import { documentId, limit, query, where } from 'firebase/firestore';
import {
  type LinkedQuotationDocument,
  loadLinkedQuotationDocuments,
} from '@/services/commercial/quotations/linkedDocuments';
import { recordsIn } from '@/session/places';
import { readRecord, readRecords, type Row } from '@/session/reads';
import { toRecordId } from '@/values/recordIds';
import { firstText, normalizeText } from '@/values/text';

export interface WorkspaceData {
  /** As it is stored, with its project where only the project knows of the link. */
  request: Row;
  /** The client's profile. */
  client: Row | null;
  documents: LinkedQuotationDocument[];
}

/** Null when there is no such request. */
export async function loadRequestWorkspace(id: string): Promise<WorkspaceData | null> {
  // Asked for by its path, a record that is listened to comes from the listener, who may not have heard of a save yet.
  const [stored] = await readRecords(query(recordsIn('project_requests'), where(documentId(), '==', id)));
  if (!stored) return null;
  const clientId = toRecordId(stored.clientId);
  const [link, client, documents] = await Promise.all([
    findProjectLink(stored),
    clientId ? readRecord(`users/${clientId}`) : null,
    loadLinkedQuotationDocuments(stored),
  ]);
  return { request: { ...stored, ...link }, client, documents };
}

/** What an older request doesn't say of its project. It can be worked on without that. */
async function findProjectLink(request: Row) {
  const projectId = toRecordId(request.projectId);
  let status = normalizeText(request.linkedProjectStatus);
  if (projectId && !status) {
    const named = await readRecord(`projects/${projectId}`).catch(
      skip('Admin linked project status lookup skipped:'),
    );
    status = normalizeText(named?.projectStatus ?? named?.status);
  }
  if (projectId && status) return { linkedProjectStatus: status };

  const found = await readRecords(
    query(recordsIn('projects'), where('requestId', '==', request.id), limit(1)),
  ).catch(skip('Admin request-linked project fallback lookup skipped:'));
  const project = found?.[0];
  return (
    project && {
      projectId: projectId || project.id,
      linkedProjectStatus: firstText(status, project.projectStatus, project.status) || null,
    }
  );
}

function skip(context: string) {
  return (error: unknown) => {
    console.warn(context, error);
    return null;
  };
}
