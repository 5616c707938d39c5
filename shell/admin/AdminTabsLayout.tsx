import { useAdminAccess } from '@/session/AdminAccessProvider';
import { AdminMobileNavigation } from '@/shell/admin/AdminMobileNavigation';
import { gateAdminScreen } from '@/shell/admin/AdminPermissionGate';
import { ADMIN_NAV_ITEMS, isTabSection } from '@/shell/admin/adminSections';
import { useHasSidebar } from '@/shell/admin/useHasSidebar';
import { Tabs, type BottomTabBarProps } from '@/shell/tabs';
import { FrameInsets } from '@/ui/navigation/frameInsets';
import { useAppTheme } from '@/ui/theme/theme';

export function AdminTabsLayout() {
  const { colors } = useAppTheme();
  const { hasPermission } = useAdminAccess();
  const hasCommandBar = !useHasSidebar();
  return (
    <FrameInsets {...(hasCommandBar && { bottom: 0 })}>
      <Tabs
        initialRouteName="dashboard"
        backBehavior="fullHistory"
        screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: colors.background } }}
        screenLayout={gateAdminScreen}
        tabBar={renderNavigation}
      >
        {ADMIN_NAV_ITEMS.filter(isTabSection).map(({ key, label, permission }) => (
          <Tabs.Screen
            key={key}
            name={key}
            options={{ title: label, href: hasPermission(permission) ? undefined : null }}
          />
        ))}
      </Tabs>
    </FrameInsets>
  );
}

function renderNavigation(props: BottomTabBarProps) {
  return <AdminMobileNavigation {...props} />;
}
