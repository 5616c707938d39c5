import type { Access, Administrator } from '@/screens/admin/admin-access/administratorsData';
import type { PendingSecureAction } from '@/screens/admin/shared/actions/useSecureAction';
import {
  revokeAdministratorSessions,
  setAdministratorAccess,
  setAdministratorStatus,
} from '@/session/serverFunctions';

const nameOf = ({ name }: Administrator) => name || 'this administrator';

/** Sends `access` as it was when the button was pressed, even if the record changes while the password is typed. */
export function saveAccess(admin: Administrator, access: Access, onSaved: () => void): PendingSecureAction {
  return {
    title: 'Verify access change',
    message: `Enter your password to update permissions for ${nameOf(admin)}.`,
    confirmLabel: 'Save access',
    onConfirm: () => setAdministratorAccess({ targetUid: admin.uid, ...access }).then(onSaved),
    done: ['Access updated', `${nameOf(admin)} now has the selected administrator access.`],
  };
}

export function reactivate(admin: Administrator): PendingSecureAction {
  return {
    title: 'Reactivate administrator',
    message: `Enter your password to reactivate ${nameOf(admin)}.`,
    confirmLabel: 'Reactivate',
    onConfirm: () => setAdministratorStatus(admin.uid, true),
    done: ['Administrator reactivated', 'This administrator can sign in again.'],
  };
}

export function suspend(admin: Administrator): PendingSecureAction {
  return {
    title: 'Suspend administrator',
    message: `Enter your password to suspend ${nameOf(admin)}.`,
    confirmLabel: 'Suspend access',
    destructive: true,
    onConfirm: () => setAdministratorStatus(admin.uid, false),
    done: ['Administrator suspended', 'Their active sessions have been revoked.'],
  };
}

export function revokeSessions(admin: Administrator): PendingSecureAction {
  return {
    title: 'Revoke active sessions',
    message: `Enter your password to sign ${nameOf(admin)} out of every active session.`,
    confirmLabel: 'Revoke sessions',
    destructive: true,
    onConfirm: () => revokeAdministratorSessions(admin.uid),
    done: ['Sessions revoked', 'The administrator must authenticate again on every device.'],
  };
}
