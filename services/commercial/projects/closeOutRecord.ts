import { toProjectStatusFields } from '@/services/work/projectStatusFields';

/** What the client is given in the end. */
export interface Deliverable {
  completionMessage: string | null;
  completionDocumentName: string;
  completionDocumentUrl: string;
  completionDocumentStoragePath: string;
}

/** What a project stores when its final deliverable is handed over, besides the times. */
export function buildCloseOut(deliverable: Deliverable, completedBy: string | null) {
  return {
    ...toProjectStatusFields('completed'),
    approvalStatus: 'approved_by_client',
    completedBy,
    ...deliverable,
    completionDocumentVisibility: 'client_visible',
    finalOutputRequired: true,
    finalOutputUploaded: true,
  };
}
