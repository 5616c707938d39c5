import { arrayRemove, arrayUnion, serverTimestamp } from 'firebase/firestore';
import { auth } from '@/records/connection/backend';
import { deleteStoredFile, uploadFile } from '@/records/files/uploads';
import { hasEntry, markIn, REPEATABLE } from '@/records/marks';
import { recordAt } from '@/records/places';
import type { Press } from '@/records/presses';
import { Refusal } from '@/records/refusals';
import { changeRecords } from '@/records/writes';
import type {
  ClientDocumentDetails,
  ClientDocumentVisibility,
} from '@/services/commercial/documents/clientDocumentRecord';
import { takeBackUnheard, uploadClientDocument } from '@/services/commercial/documents/clientDocuments';
import {
  describeJobReport,
  describeProjectReport,
  type JobReport,
} from '@/services/commercial/documents/latestReport';
import type { OperationalReportEntry } from '@/services/work/phases/workPhaseRecord';
import { createEntryId } from '@/values/entryIds';
import { readFields, readStoredEntries } from '@/values/recordShape';
import { normalizeText, textOrNull } from '@/values/text';

// Reports on the work as it goes, on one work phase or on a whole project. An internal one stays with the consultancy,
// a shared one is also issued to the client as a document.

export interface ProjectReportInput {
  projectId: string;
  /** Required for shared reports. */
  clientId?: string | null;
  /** The client's own id unless given. */
  companyId?: string | null;
  requestId?: string | null;
  projectTitle?: string | null;
  notes?: string | null;
  file: { name: string; uri: string; mimeType?: string | null };
  press?: Press;
  visibility: ClientDocumentVisibility;
  /** The signed-in account unless given. */
  uploadedBy?: string | null;
}

export interface JobReportInput extends ProjectReportInput {
  jobId: string;
  jobTitle?: string | null;
}

export async function uploadJobOperationalReport(input: JobReportInput): Promise<JobReport> {
  const projectId = normalizeText(input.projectId);
  const jobId = normalizeText(input.jobId);
  const projectTitle = normalizeText(input.projectTitle) || 'Project';
  const jobTitle = normalizeText(input.jobTitle) || 'Project Task';
  if (!projectId || !jobId) throw new Refusal('Project and project task are required.');
  if (!isFile(input.file)) throw new Refusal('Choose a valid project task report file.');

  const report = await storeReport(input, 'job-report', `operational-job-reports/${jobId}`, {
    title: `${jobTitle} Project Task Report`,
    description: `Project task report for ${jobTitle} under ${projectTitle}.`,
    projectType: projectTitle,
    referenceCode: jobId,
    outputLevel: 'job',
    documentPurpose: 'job_report_output',
  });
  const fields = describeJobReport(report, serverTimestamp());
  await listReport(`projects/${projectId}/jobs/${jobId}`, 'jobReports', { report, fields, ...input });
  return report;
}

export async function uploadProjectMilestoneReport(
  input: ProjectReportInput,
): Promise<OperationalReportEntry> {
  const projectId = normalizeText(input.projectId);
  const projectTitle = normalizeText(input.projectTitle) || 'Project';
  if (!projectId) throw new Refusal('Project is required.');
  if (!isFile(input.file)) throw new Refusal('Choose a valid project report file.');

  const stored = await storeReport(input, 'project-report', `operational-project-reports/${projectId}`, {
    title: `${projectTitle} Milestone Report`,
    description: `Milestone/stage report for ${projectTitle}.`,
    projectType: projectTitle,
    referenceCode: projectId,
    outputLevel: 'project',
    documentPurpose: 'project_milestone_report',
  });
  const report = { ...stored, type: 'milestone_report' };
  const fields = describeProjectReport(report, serverTimestamp());
  await listReport(`projects/${projectId}`, 'projectReports', { report, fields, ...input });
  return report;
}

interface ListedReport extends Pick<ProjectReportInput, 'press'> {
  report: JobReport;
  /** What the record says about its latest report. */
  fields: Record<string, unknown>;
}

/** Adds the report to the list of its record, unless an earlier try has: then this one's file isn't needed. */
async function listReport(
  path: string,
  list: 'jobReports' | 'projectReports',
  { report, fields, press }: ListedReport,
) {
  const record = recordAt(path);
  const holdsReport = (stored: object | undefined) => hasEntry(readFields(stored)[list], report.id);
  const isNew = await changeRecords(async (transaction) => {
    const stored = (await transaction.get(record)).data();
    if (holdsReport(stored)) return { result: false, mark: REPEATABLE };
    const unheard = readStoredEntries(readFields(stored)[list]).filter(({ id }: { id?: unknown }) =>
      press?.earlierIds.includes(normalizeText(id)),
    );
    if (unheard.length > 0) transaction.update(record, { [list]: arrayRemove(...unheard) });
    transaction.update(record, { ...fields, [list]: arrayUnion(report), updatedAt: serverTimestamp() });
    return { result: true, mark: markIn(record, holdsReport) };
  });
  // A shared report has the file of its first try anyway.
  if (!isNew && !report.clientDocumentId) await deleteStoredFile(report.storagePath).catch(() => {});
}

function isFile({ name, uri }: ProjectReportInput['file']): boolean {
  return normalizeText(name) !== '' && normalizeText(uri) !== '';
}

type SharedDocument = Pick<
  ClientDocumentDetails,
  'title' | 'description' | 'projectType' | 'referenceCode' | 'outputLevel' | 'documentPurpose'
>;

async function storeReport(
  input: ProjectReportInput,
  idPrefix: string,
  internalFolder: string,
  document: SharedDocument,
): Promise<JobReport> {
  const { file, visibility, press } = input;
  const notes = textOrNull(input.notes);
  const clientUid = normalizeText(input.clientId);
  if (clientUid) await takeBackUnheard(press?.earlierIds ?? [], clientUid);
  const content = { fileUri: file.uri, mimeType: file.mimeType };
  let stored: { downloadURL: string; storagePath: string; id?: string };
  if (visibility === 'client_visible') {
    if (!clientUid) throw new Refusal('A client link is required for shared reports.');
    stored = await uploadClientDocument({
      ...document,
      ...content,
      documentId: press?.id,
      clientUid,
      companyId: normalizeText(input.companyId),
      category: 'report',
      fileName: file.name,
      description: notes ?? document.description,
      requestId: input.requestId,
      projectId: normalizeText(input.projectId),
      visibility,
    });
  } else {
    stored = await uploadFile({
      ...content,
      folder: internalFolder,
      name: file.name,
      policy: 'operational_report',
    });
  }
  return {
    id: press?.id ?? createEntryId(idPrefix),
    name: file.name,
    url: stored.downloadURL,
    storagePath: stored.storagePath,
    visibility,
    notes,
    uploadedAt: new Date(),
    uploadedBy: textOrNull(input.uploadedBy) ?? auth.currentUser?.uid ?? null,
    clientDocumentId: stored.id ?? null,
  };
}
