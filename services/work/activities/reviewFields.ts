import { serverTimestamp } from 'firebase/firestore';
import {
  buildExecutionHistoryEntry,
  getAssignedStaffIds,
  type ExecutionHistoryType,
  type ScheduleTask,
} from '@/services/work/activities/activityRecord';
import { isCorrectionPending } from '@/services/work/statusDerivation';
import { normalizeText } from '@/values/text';

// What the administrators' decisions about an activity have in common.

export function needText(value: unknown, message: string): string {
  const text = normalizeText(value);
  if (!text) throw new Error(message);
  return text;
}

/** The fields of an activity after an approval, an override or a resolved correction. */
export const COMPLETED = {
  executionStatus: 'approved_completed',
  completionApprovalStatus: 'approved',
  status: 'completed',
};

/** The fields of completed work that is reopened. */
export const TAKEN_UP_AGAIN = {
  executionStatus: 'correction_requested',
  completionApprovalStatus: 'rejected',
  status: 'in_progress',
  completedAt: null,
  completionSource: null,
  manualStatusOverride: false,
};

/** Hides the evidence from the client. */
export const NO_DELIVERABLE = {
  approvedTaskReportUrl: null,
  approvedTaskReportName: null,
  approvedTaskReportType: null,
  approvedTaskReportVisibility: 'internal_only',
  approvedTaskReportApprovedAt: null,
};

/** The evidence that an approval releases to the client. */
export function deliverable(task: ScheduleTask) {
  if (!task.staffCompletionReportUrl) {
    return {
      ...NO_DELIVERABLE,
      staffCompletionEvidenceVisibility: task.staffCompletionEvidenceVisibility ?? 'internal_only',
    };
  }
  return {
    staffCompletionEvidenceVisibility: 'client_visible',
    approvedTaskReportUrl: task.staffCompletionReportUrl,
    approvedTaskReportName: task.staffCompletionReportName,
    approvedTaskReportType: task.staffCompletionReportType,
    approvedTaskReportVisibility: 'client_visible',
    approvedTaskReportApprovedAt: serverTimestamp(),
  };
}

export function reviewed(adminId: string | null, notes: string | null) {
  return {
    adminCompletionReviewedAt: serverTimestamp(),
    adminCompletionReviewedBy: adminId,
    adminCompletionReviewNotes: notes,
  };
}

export function correctionOpened(adminId: string | null, reason: string) {
  return {
    ...correctionReopened(),
    correctionReason: reason,
    correctionRequestedAt: serverTimestamp(),
    correctionRequestedBy: adminId,
  };
}

export function correctionResolved(adminId: string | null, notes: string) {
  return {
    correctionStatus: 'resolved',
    changeOrderStatus: 'resolved',
    correctionResolutionNotes: notes,
    correctionResolvedAt: serverTimestamp(),
    correctionResolvedBy: adminId,
  };
}

/** Takes back the resolution of a correction. */
export function correctionReopened() {
  return {
    correctionStatus: 'open',
    changeOrderStatus: 'open',
    correctionResolutionNotes: null,
    correctionResolvedAt: null,
    correctionResolvedBy: null,
  };
}

/** For a step after which no submission waits any more: staff have to hand in a pending correction again. */
export function correctionContinued(task: ScheduleTask) {
  return isCorrectionPending(task) ? { correctionStatus: 'open', changeOrderStatus: 'open' } : {};
}

export function isOverrideCompletion(task: ScheduleTask): boolean {
  return task.completionSource === 'admin_override' || task.manualStatusOverride === true;
}

export function buildAdminEntry(type: ExecutionHistoryType, adminId: string | null, notes: string) {
  return buildExecutionHistoryEntry(type, 'admin', adminId, notes);
}

/** Everybody assigned, and whoever submitted the work if that is somebody else by now. */
export function getConcernedStaffIds(task: ScheduleTask): string[] {
  return [...new Set([task.staffCompletionSubmittedBy ?? '', ...getAssignedStaffIds(task)])].filter(Boolean);
}
