import type { NewManagedAccount } from '@/company/managedAccounts';
import { messageOf } from '@/records/errors';
import { firstText } from '@/values/text';

export const NO_ACCOUNT: Required<NewManagedAccount> = {
  fullName: '',
  email: '',
  role: 'client',
  inviteCode: '',
  companyId: '',
  companyName: '',
  accessTier: 'full_access',
};

/** Company details stay in the form when another role is chosen, but are sent only for clients. */
export function toNewAccount({ role, accessTier, ...typed }: typeof NO_ACCOUNT): NewManagedAccount {
  return {
    fullName: typed.fullName.trim(),
    email: typed.email.trim(),
    role,
    ...(role === 'client' && {
      companyId: typed.companyId.trim(),
      companyName: typed.companyName.trim(),
      inviteCode: typed.inviteCode.trim().toUpperCase(),
    }),
    accessTier,
  };
}

/** Returns the server's error message without a prefix such as "Firebase:". */
export function messageFromError(error: unknown): string {
  const message = messageOf(error, firstText(typeof error === 'string' ? error : '', 'Please try again.'));
  return message.replace(/^Firebase:\s*/i, '').replace(/^functions\/[a-z-]+:\s*/i, '');
}
