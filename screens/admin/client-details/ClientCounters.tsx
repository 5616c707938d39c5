import type { ClientFigures } from '@/screens/admin/client-details/clientOverviewData';
import { goToConcerns, goToProjects, goToRequests } from '@/screens/admin/client-details/clientRoutes';
import { AdminStatGrid } from '@/ui/admin/AdminStatGrid';

export function ClientCounters({ uid, metrics }: { uid: string; metrics: ClientFigures['metrics'] }) {
  const alarmedBy = (count: number) => (count > 0 ? 'danger' : 'default');
  return (
    <AdminStatGrid
      minItemWidth={150}
      maxColumns={4}
      stats={[
        {
          label: 'Total Projects',
          value: metrics.totalProjects,
          helper: 'Approved project records',
          icon: 'briefcase',
          onPress: () => goToProjects(uid),
        },
        {
          label: 'Live Projects',
          value: metrics.liveProjects,
          helper: 'Project-scoped active work',
          icon: 'activity',
          tone: 'brand',
          onPress: () => goToProjects(uid, 'live_projects'),
        },
        {
          label: 'Open Requests',
          value: metrics.openRequests,
          helper: 'Requests still in workflow',
          icon: 'clipboard',
          onPress: goToRequests,
        },
        {
          label: 'Open Concerns',
          value: metrics.openConcerns,
          helper: 'Concerns needing attention',
          icon: 'alert-circle',
          tone: alarmedBy(metrics.openConcerns),
          onPress: () => goToConcerns(uid),
        },
        {
          label: 'All Activities',
          value: metrics.totalTasks,
          helper: 'Activity schedule items',
          icon: 'calendar',
          onPress: () => goToProjects(uid, 'tasks'),
        },
        {
          label: 'Completed Activities',
          value: metrics.completedTasks,
          helper: 'Completed activity work',
          icon: 'check-circle',
          tone: 'brand',
          onPress: () => goToProjects(uid, 'completed_tasks'),
        },
        {
          label: 'Current Activities',
          value: metrics.currentTasks,
          helper: 'In progress, in review or being corrected',
          icon: 'play-circle',
          onPress: () => goToProjects(uid, 'current_tasks'),
        },
        {
          label: 'Overdue Activities',
          value: metrics.overdueTasks,
          helper: 'Activities needing attention',
          icon: 'clock',
          tone: alarmedBy(metrics.overdueTasks),
          onPress: () => goToProjects(uid, 'overdue_tasks'),
        },
      ]}
    />
  );
}
