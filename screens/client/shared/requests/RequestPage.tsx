import { backToRequests } from '@/screens/client/shared/requests/backToRequests';
import { useAppTheme } from '@/shell/theme';
import { AdminEmptyState } from '@/ui/admin/AdminEmptyState';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { LoadView, type LoadViewProps } from '@/ui/loading/LoadView';
import { Screen } from '@/ui/Screen';

export interface RequestPageProps<Data> extends Pick<
  LoadViewProps<Data>,
  'load' | 'waiting' | 'staleText' | 'children'
> {
  title: string;
  failedTitle: string;
  /** Why nothing is loaded. */
  missingText: string;
}

/** The load of a page about one request. Where the request can't be shown, it says why and leads back to the list. */
export function RequestPage<Data>({ title, missingText, ...view }: RequestPageProps<Data>) {
  const { colors } = useAppTheme();
  const back = <Button small label="Back to Requests" onPress={backToRequests} />;
  return (
    <LoadView
      {...view}
      failedAction={back}
      missing={
        <AdminEmptyState
          icon={<Icon name="alert-circle" color={colors.brandDark} />}
          title={view.failedTitle}
          description={missingText}
          action={back}
        />
      }
      frame={(state) => (
        <Screen
          title={title}
          back="/(client)/(tabs)/requests"
          onRefresh={view.load.reload}
          refreshing={view.load.refreshing}
        >
          {state}
        </Screen>
      )}
    />
  );
}
