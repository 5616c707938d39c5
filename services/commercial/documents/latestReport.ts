import type { WriteTime } from '@/records/writeTime';
import type { OperationalReportEntry } from '@/services/work/phases/workPhaseRecord';

// Work phases and projects have fields that describe their latest report, in addition to the list of all their reports.

/** A report on a work phase. Reports on a project also have a type. */
export type JobReport = Omit<OperationalReportEntry, 'type'>;

export function toLatestJobReportFields(report: JobReport, now: WriteTime) {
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

export function toLatestProjectReportFields(report: JobReport, now: WriteTime) {
  return {
    latestProjectReportName: report.name,
    latestProjectReportUrl: report.url,
    latestProjectReportVisibility: report.visibility,
    latestProjectReportUploadedAt: now,
  };
}
