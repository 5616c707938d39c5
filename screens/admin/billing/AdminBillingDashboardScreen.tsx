import {
  addMissingRecords,
  lacksRecord,
  loadBillingDashboard,
} from '@/screens/admin/billing/billingDashboardData';
import { BillingList } from '@/screens/admin/billing/BillingList';
import { followRecords } from '@/session/followedRecords';
import { recordsIn } from '@/session/places';
import { AdminPage } from '@/ui/admin/AdminPage';
import { IconButton } from '@/ui/IconButton';
import { LoadView } from '@/ui/loading/LoadView';
import { useLoad } from '@/ui/loading/useLoad';
import { countOf } from '@/values/counts';

/** Shows how the billing of all projects stands. Nothing is changed here: each row opens its project. */
export function AdminBillingDashboardScreen() {
  const dashboard = useLoad(['admin-billing'], loadBillingDashboard, {
    // Without a signal: it only makes the next load quick.
    live: () => followRecords(recordsIn('projects')),
    reloadOnFocus: true,
  });
  const { data, loading, reload, refreshing } = dashboard;
  const opened = data?.rows ?? [];
  const rest = useLoad(['admin-billing-records', data?.loadId], () => addMissingRecords(opened), {
    enabled: dashboard.fresh && opened.some(lacksRecord),
  });

  return (
    <AdminPage
      eyebrow="Finance & Billing"
      title="Billing Dashboard"
      subtitle="Track purchase orders, invoices, and payments across active projects."
      meta={loading ? 'Loading...' : data && `${countOf(opened.length, 'project')} with billing`}
      // Phones have this button too.
      corner={
        <IconButton
          framed
          icon="refresh-cw"
          label="Refresh"
          running={refreshing}
          onPress={() => void reload()}
        />
      }
      onRefresh={reload}
      refreshing={refreshing}
    >
      <LoadView
        load={dashboard}
        waiting="Loading billing data…"
        failedTitle="Billing dashboard could not be loaded."
        staleText="Billing dashboard could not be loaded. Showing what was loaded last."
      >
        {({ rows }) => <BillingList rows={rest.data ?? rows} restError={rest.error} onRetry={rest.reload} />}
      </LoadView>
    </AdminPage>
  );
}
