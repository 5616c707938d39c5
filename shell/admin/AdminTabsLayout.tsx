import { Tabs } from 'expo-router/js-tabs';
import { useAdminAccess } from '@/session/AdminAccessProvider';
import { AdminMobileNavigation } from '@/shell/admin/AdminMobileNavigation';
import { ADMIN_NAV_ITEMS } from '@/shell/admin/adminSections';
import { useAppTheme } from '@/shell/theme';

export function AdminTabsLayout() {
  const { colors } = useAppTheme();
  const { hasPermission } = useAdminAccess();
  return (
    <Tabs
      initialRouteName="dashboard"
      screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: colors.background } }}
      tabBar={(props) => <AdminMobileNavigation {...props} />}
    >
      {ADMIN_NAV_ITEMS.filter(({ href }) => href.includes('/(tabs)/')).map(({ key, label, permission }) => (
        <Tabs.Screen
          key={key}
          name={key}
          options={{ title: label, href: hasPermission(permission) ? undefined : null }}
        />
      ))}
    </Tabs>
  );
}
