import { Stack } from 'expo-router';
import { RoleGuard } from '@/shell/RoleGuard';
import { StaffAppShell } from '@/shell/staff/StaffAppShell';

export function StaffLayout() {
  return (
    <RoleGuard group="staff">
      <StaffAppShell>
        <Stack screenOptions={{ headerShown: false }} />
      </StaffAppShell>
    </RoleGuard>
  );
}
