import { Stack } from 'expo-router';
import { AdminAccessProvider } from '@/session/AdminAccessProvider';
import { RoleGuard } from '@/shell/RoleGuard';
import { AdminPermissionGate } from '@/shell/admin/AdminPermissionGate';
import { useAppTheme } from '@/shell/theme';

export function AdminLayout() {
  const { colors } = useAppTheme();
  return (
    <RoleGuard group="admin">
      <AdminAccessProvider>
        <AdminPermissionGate>
          <Stack
            screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }}
          />
        </AdminPermissionGate>
      </AdminAccessProvider>
    </RoleGuard>
  );
}
