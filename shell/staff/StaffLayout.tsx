import { Stack } from 'expo-router';
import { View } from 'react-native';
import { RoleGuard } from '@/shell/RoleGuard';

export function StaffLayout() {
  return (
    <RoleGuard group="staff">
      <View role="main" style={{ flex: 1 }}>
        <Stack screenOptions={{ headerShown: false }} />
      </View>
    </RoleGuard>
  );
}
