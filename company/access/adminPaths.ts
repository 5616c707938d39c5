import type { AdminRequirement } from '@/company/access/adminPermissionKeys';

/** The first text that is found anywhere in the path decides, so the order matters. */
const PATH_RULES: readonly [text: string, required: AdminRequirement][] = [
  ['admin-access', 'super_admin'],
  ['app-audit', 'audit_view'],
  ['migration', 'audit_view'],
  ['debug-client', 'audit_view'],
  ['account', 'accounts_view'],
  ['billing', 'billing_view'],
  ['client-messages', 'client_messages'],
  ['staff-messages', 'staff_messages'],
  ['notification', 'notifications_view'],
  ['concern', 'concerns_view'],
  ['document', 'documents_view'],
  ['request', 'requests_view'],
  ['staff', 'staff_view'],
  ['attendance', 'staff_view'],
  ['project', 'projects_view'],
  ['job', 'projects_view'],
  ['task', 'projects_view'],
  ['client', 'clients_view'],
];

/** The permission that an administrator needs for a screen, by its path without group segments. */
export function requiredPermissionForAdminPath(path: string): AdminRequirement {
  const lowerCasePath = path.toLowerCase();
  return PATH_RULES.find(([text]) => lowerCasePath.includes(text))?.[1] ?? 'dashboard_view';
}

/** The same for the address of one page: its ids don't count, because any word may stand in them. */
export function requiredPermissionForAdminPage(address: string): AdminRequirement {
  const [path = ''] = address.split(/[?#]/);
  const segments = path.split('/').filter((segment) => segment !== '' && !segment.startsWith('('));
  return requiredPermissionForAdminPath(segments.filter((_, place) => place % 2 === 0).join('/'));
}
