import { StyleSheet, View } from 'react-native';
import { ActivityList } from '@/screens/staff/dashboard/activities/ActivityList';
import { TeamList } from '@/screens/staff/dashboard/activities/TeamList';
import type { Dashboard } from '@/screens/staff/dashboard/dashboardData';
import { MessagesPanel } from '@/screens/staff/dashboard/messages/MessagesPanel';
import type { DashboardTab } from '@/screens/staff/dashboard/TabStrip';
import type { StaffIdentity } from '@/screens/staff/shared/member/useStaffMember';
import { radius, space } from '@/ui/layout';
import { Skeleton, SkeletonCard, SkeletonRow } from '@/ui/loading/Skeleton';

export interface TabContentProps extends Pick<Dashboard, 'activities' | 'teams'> {
  tab: DashboardTab;
  member: StaffIdentity;
}

/** All three tabs stay mounted, so that each keeps its filter, its page and any typed text. */
export function TabContent({ tab, activities, teams, member }: TabContentProps) {
  const styleOf = (own: DashboardTab) => (own === tab ? styles.stack : styles.hidden);
  return (
    <View role="tabpanel">
      <View style={styleOf('tasks')}>
        <ActivityList activities={activities} />
      </View>
      <View style={styleOf('teams')}>
        <TeamList teams={teams} activities={activities} isShown={tab === 'teams'} />
      </View>
      <View style={styleOf('messages')}>
        <MessagesPanel activities={activities} sender={member} />
      </View>
    </View>
  );
}

const FOUR = [0, 1, 2, 3];

export function TabPlaceholder() {
  return (
    <View accessibilityRole="progressbar" accessibilityLabel="Loading" style={styles.stack}>
      <View style={styles.pills}>
        {FOUR.map((pill) => (
          <Skeleton key={pill} width={76} height={36} radius={radius.round} />
        ))}
      </View>
      {FOUR.map((card) => (
        <SkeletonCard key={card}>
          <SkeletonRow />
        </SkeletonCard>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { gap: space.md },
  hidden: { display: 'none' },
  pills: { flexDirection: 'row', gap: space.sm, overflow: 'hidden' },
});
