import { StyleSheet } from 'react-native';
import type { JobDetails } from '@/screens/admin/job-details/jobDetailsData';
import { WorkTitle } from '@/screens/admin/shared/work/WorkTitle';
import { ConcernSignal } from '@/screens/shared/concerns/ConcernSignal';
import type { OperationalTaskStatus } from '@/services/work/statusDerivation';
import { AdminFacts } from '@/ui/admin/AdminFacts';
import { Card } from '@/ui/Card';
import { space } from '@/ui/layout';

/** Shows the work phase, and counts its activities by status. Activities in review or correction are counted only in the total. */
export function JobHero({ details }: { details: JobDetails }) {
  const { jobTitle, project, status, signal, activities } = details;
  const count = (wanted: OperationalTaskStatus) =>
    activities.filter((activity) => activity.status === wanted).length;
  const overdue = count('overdue');
  return (
    <Card style={styles.card}>
      <WorkTitle title={jobTitle} subtitle={project.projectTitle} status={status} />
      <AdminFacts
        columns={5}
        facts={[
          {
            label: 'Total Activities',
            value: activities.length,
            helper: 'Linked scheduled work',
            tone: 'brand',
            icon: 'clipboard',
          },
          {
            label: 'Scheduled',
            value: count('scheduled'),
            helper: 'Queued for execution',
            tone: 'warning',
            icon: 'calendar',
          },
          {
            label: 'In Progress',
            value: count('in_progress'),
            helper: 'Active field work',
            tone: 'info',
            icon: 'columns',
          },
          {
            label: 'Completed',
            value: count('completed'),
            helper: 'Approved Activities',
            tone: 'success',
            icon: 'check-circle',
          },
          {
            label: 'Overdue',
            value: overdue,
            helper: 'Needs follow-up',
            tone: overdue > 0 ? 'danger' : 'default',
            icon: 'calendar',
          },
        ]}
      />
      <ConcernSignal signal={signal} audience="admin" />
    </Card>
  );
}

const styles = StyleSheet.create({ card: { gap: space.lg } });
