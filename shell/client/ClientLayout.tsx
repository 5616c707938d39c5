import { Stack } from 'expo-router';
import { RoleGuard } from '@/shell/RoleGuard';

export function ClientLayout() {
  return (
    <RoleGuard group="client">
      <Stack screenOptions={{ headerShown: false }} />
    </RoleGuard>
  );
}
