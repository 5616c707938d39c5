import { getUnavailableMessage } from '@/screens/client/shared/company/ownRecord';
import { openRequestsTab } from '@/screens/client/shared/requests/openRequestsTab';
import { Button } from '@/ui/Button';
import { LoadView, type LoadViewProps } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';
import { Screen } from '@/ui/Screen';

export interface RequestPageProps<Data> extends Pick<
  LoadViewProps<Data>,
  'load' | 'waiting' | 'staleText' | 'children'
> {
  title: string;
  failedTitle: string;
  /** Why nothing is loaded: the id is missing, or nobody is signed in. */
  missingText: string;
}

const TO_REQUESTS = { label: 'Back to Requests', onPress: openRequestsTab };

/** A page about one request, with its loading state. If the request can't be shown, the page says why and links to the list. */
export function RequestPage<Data>({ title, missingText, ...view }: RequestPageProps<Data>) {
  // If the request is unavailable, don't show a "Try again" button, because a retry wouldn't help.
  const unavailable = view.load.data === undefined ? getUnavailableMessage(view.load) : null;
  return (
    <LoadView
      {...view}
      load={unavailable ? { ...view.load, error: null, loading: false } : view.load}
      failedAction={<Button small kind="secondary" {...TO_REQUESTS} />}
      missing={<NotFound title={view.failedTitle} text={unavailable ?? missingText} button={TO_REQUESTS} />}
      frame={(state) => (
        <Screen
          wide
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
