import { adminCancelAccountDeletion } from '@/backend/functions/adminCancelAccountDeletion';
import { adminCreateAccount } from '@/backend/functions/adminCreateAccount';
import { adminCreateCompanyInvite } from '@/backend/functions/adminCreateCompanyInvite';
import { adminGetClientDirectory } from '@/backend/functions/adminGetClientDirectory';
import { adminRequestAccountDeletion } from '@/backend/functions/adminRequestAccountDeletion';
import { adminUpdateAccountRole } from '@/backend/functions/adminUpdateAccountRole';
import { clientGetBusinessRecords } from '@/backend/functions/clientGetBusinessRecords';
import { superAdminRevokeAdminSessions } from '@/backend/functions/superAdminRevokeAdminSessions';
import { superAdminSetAdminAccess } from '@/backend/functions/superAdminSetAdminAccess';
import { superAdminSetAdminStatus } from '@/backend/functions/superAdminSetAdminStatus';
import type { ServerFunction } from '@/backend/functions/types';

/** The server functions that the app can call, by name. */
export const SERVER_FUNCTIONS: Record<string, ServerFunction> = {
  clientGetBusinessRecords,
  adminGetClientDirectory,
  adminCreateAccount,
  adminCreateCompanyInvite,
  adminUpdateAccountRole,
  adminRequestAccountDeletion,
  adminCancelAccountDeletion,
  superAdminSetAdminAccess,
  superAdminSetAdminStatus,
  superAdminRevokeAdminSessions,
};
