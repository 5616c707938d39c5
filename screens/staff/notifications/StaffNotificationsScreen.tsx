import { countUpdates } from '@/screens/staff/notifications/staffInboxData';
import { UpdateList } from '@/screens/staff/notifications/UpdateList';
import { LOAD_FAILED, useStaffInbox } from '@/screens/staff/notifications/useStaffInbox';
import { SignOutButton } from '@/shell/SignOutButton';
import { AppearanceToggle } from '@/ui/AppearanceToggle';
import { IconButton } from '@/ui/IconButton';
import { LoadView } from '@/ui/loading/LoadView';
import { Screen } from '@/ui/Screen';
import { CounterStrip } from '@/ui/sections/CounterStrip';
import { useAppTheme } from '@/ui/theme/theme';

export function StaffNotificationsScreen() {
  const { colors } = useAppTheme();
  const { load, openNotification, handleDeleteNotification, handleDeleteAll } = useStaffInbox();
  return (
    <Screen
      eyebrow="Staff Center"
      title="Follow-Up & Reminders"
      intro="Review reminders, attendance questions, activity updates, and anything else Tavrel needs you to act on."
      back="/(staff)/(tabs)/dashboard"
      onRefresh={load.reload}
      refreshing={load.refreshing}
      actions={
        <>
          <AppearanceToggle compact />
          <IconButton
            framed
            icon="trash-2"
            label="Clear inbox"
            color={colors.danger}
            disabled={!load.data?.length}
            onPress={() => void handleDeleteAll()}
          />
          <SignOutButton workspace="staff" />
        </>
      }
    >
      <CounterStrip counters={countUpdates(load.data)} />
      <LoadView load={load} waiting="Loading your reminders and updates..." failedText={LOAD_FAILED}>
        {(updates) => (
          <UpdateList updates={updates} onOpen={openNotification} onDelete={handleDeleteNotification} />
        )}
      </LoadView>
    </Screen>
  );
}
