import { messageOf } from '@/records/errors';
import type { PendingSecureAction } from '@/screens/admin/shared/actions/useSecureAction';

/** Options for deleting a draft proposal, shared by the list of requests and the request's page. Each adds its own `message`. */
export const DRAFT_DELETION = {
  title: 'Delete Draft Proposal',
  confirmLabel: 'Delete Draft',
  destructive: true,
  failed: (error) => ['Delete failed', messageOf(error, 'Unable to delete this draft proposal right now.')],
  staysOnFailure: true,
} satisfies Partial<PendingSecureAction>;
