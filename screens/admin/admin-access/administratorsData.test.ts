import { ADMIN_PERMISSION_KEYS } from '@/company/access/adminPermissionKeys';
import { normalizeAdminPermissions } from '@/company/access/adminPermissions';
import { applyEdits, toAdministrators } from '@/screens/admin/admin-access/administratorsData';

const ALL = ADMIN_PERMISSION_KEYS.length;
const countGranted = (permissions: object) => Object.values(permissions).filter(Boolean).length;

test.each<[object, object | null, object, number, [number, number]]>([
  [{}, null, { tier: 'standard', isActive: true }, ALL, [0, 0]],
  [{ adminTier: 'super_admin' }, null, { tier: 'super_admin' }, ALL, [0, 0]],
  [{ adminTier: 'super_admin' }, { tier: 'standard' }, { tier: 'standard' }, 0, [0, 1]],
  [{}, { tier: 'super_admin' }, { tier: 'super_admin' }, ALL, [1, 0]],
  [{}, { tier: 'super_admin', isActive: false }, { isActive: false, isSuspended: false }, ALL, [0, 0]],
  [{ isActive: false }, null, { isActive: false, isSuspended: true }, ALL, [0, 0]],
])(
  'access is derived from the profile %j and the access record %j',
  (profile, record, shown, grantedCount, counts) => {
    const { administrators, superAdminCount, restrictedCount } = toAdministrators({
      profiles: [{ id: 'a', ...profile }],
      records: record ? [{ id: 'a', ...record }] : [],
    });
    expect(administrators[0]).toMatchObject(shown);
    expect(countGranted(administrators[0]!.permissions)).toBe(grantedCount);
    expect([superAdminCount, restrictedCount]).toEqual(counts);
  },
);

test('edited permissions are kept, and the others come from the stored record', () => {
  const stored = {
    tier: 'standard',
    permissions: normalizeAdminPermissions({ staff_view: true, audit_view: true }),
  } as const;
  expect(applyEdits(stored, { billing_view: true, audit_view: false })).toEqual({
    tier: 'standard',
    permissions: normalizeAdminPermissions({ staff_view: true, billing_view: true }),
  });
});
