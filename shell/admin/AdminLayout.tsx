import { Stack } from 'expo-router';
import { AdminAccessProvider } from '@/session/AdminAccessProvider';
import { AdminFrame } from '@/shell/admin/AdminFrame';
import { AdminLinks, gateAdminScreen } from '@/shell/admin/AdminPermissionGate';
import { RoleGuard } from '@/shell/RoleGuard';
import { useAppTheme } from '@/ui/theme/theme';

export function AdminLayout() {
  const { colors } = useAppTheme();
  return (
    <RoleGuard group="admin">
      <AdminAccessProvider>
        <AdminFrame>
          <AdminLinks>
            <Stack
              screenOptions={{ headerShown: false, contentStyle: { backgroundColor: colors.background } }}
              screenLayout={gateAdminScreen}
            />
          </AdminLinks>
        </AdminFrame>
      </AdminAccessProvider>
    </RoleGuard>
  );
}
