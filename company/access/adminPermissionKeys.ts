export const ADMIN_PERMISSION_KEYS = [
  'dashboard_view',
  'clients_view',
  'clients_contacts',
  'clients_manage',
  'requests_view',
  'requests_manage',
  'projects_view',
  'projects_manage',
  'staff_view',
  'staff_manage',
  'client_messages',
  'staff_messages',
  'documents_view',
  'documents_manage',
  'concerns_view',
  'concerns_manage',
  'billing_view',
  'billing_manage',
  'accounts_view',
  'accounts_manage',
  'audit_view',
  'notifications_view',
] as const;

export type AdminPermissionKey = (typeof ADMIN_PERMISSION_KEYS)[number];

/** What a screen or a menu entry requires: one of the permissions, or being a super admin. */
export type AdminRequirement = AdminPermissionKey | 'super_admin';

export type AdminPermissionSet = Record<AdminPermissionKey, boolean>;
