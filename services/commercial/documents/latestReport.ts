import type { WriteTime } from '@/records/writeTime';
import type { OperationalReportEntry } from '@/services/work/phases/workPhaseRecord';

// What a work phase and a project say about their latest report, besides the list of all.

/** The entry on a work phase. On a project each entry also has a type. */
export type JobReport = Omit<OperationalReportEntry, 'type'>;

export function describeJobReport(report: JobReport, now: WriteTime) {
  return {
    jobReportName: report.name,
    jobReportUrl: report.url,
    jobReportStoragePath: report.storagePath,
    jobReportVisibility: report.visibility,
    jobReportNotes: report.notes,
    jobReportUploadedAt: now,
    jobReportUploadedBy: report.uploadedBy,
    jobReportStatus: 'uploaded',
  };
}

export function describeProjectReport(report: JobReport, now: WriteTime) {
  return {
    latestProjectReportName: report.name,
    latestProjectReportUrl: report.url,
    latestProjectReportVisibility: report.visibility,
    latestProjectReportUploadedAt: now,
  };
}
