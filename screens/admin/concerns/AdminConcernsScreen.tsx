import { ConcernList } from '@/screens/admin/concerns/ConcernList';
import { loadAllConcerns } from '@/screens/admin/concerns/concernsData';
import { subscribeRecentCollection } from '@/session/liveSubscriptions';
import { IconButton } from '@/ui/IconButton';
import { Screen } from '@/ui/Screen';
import { TWO_COLUMNS_WIDTH } from '@/ui/TwoColumns';
import { AdminPageHeader } from '@/ui/admin/AdminPageHeader';
import { LoadView } from '@/ui/loading/LoadView';
import { RefreshButton } from '@/ui/loading/pullToRefresh';
import { useLoad } from '@/ui/loading/useLoad';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useGoBack } from '@/ui/navigation/useGoBack';

/** Every concern of every client, whoever raised it. */
export function AdminConcernsScreen() {
  const goBack = useGoBack('/(admin)');
  const concerns = useLoad(['admin-concerns'], loadAllConcerns, {
    live: (reload, onError) =>
      subscribeRecentCollection('client_concerns', reload, { limitCount: 60 }, onError, {
        skipInitial: true,
      }),
    waitWhileCovered: true,
  });
  useLoadFailure(concerns, 'Load concerns error:');
  const { reload, refreshing } = concerns;
  return (
    <Screen maxWidth={TWO_COLUMNS_WIDTH} onRefresh={reload} refreshing={refreshing}>
      <AdminPageHeader
        eyebrow="Tavrel Operations"
        title="Client Concerns"
        subtitle="Review, acknowledge, and resolve client-raised concerns."
        actions={
          <>
            <IconButton framed icon="arrow-left" label="Back" onPress={goBack} />
            <RefreshButton onRefresh={reload} refreshing={refreshing} />
          </>
        }
      />
      <LoadView load={concerns} waiting="Loading concerns..." failedTitle="The concerns couldn't be loaded">
        {(rows) => <ConcernList rows={rows} />}
      </LoadView>
    </Screen>
  );
}
