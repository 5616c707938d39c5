import { NO_NETWORK } from '@/records/errors';
import { Example } from '@/screens/kit/Example';
import { FileLink } from '@/ui/files/FileLink';
import { LoadView, type LoadViewProps } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';

type Load = LoadViewProps<string | null>['load'];

const LOADED: Load = {
  data: 'Soil report.pdf',
  error: null,
  liveError: null,
  fresh: true,
  asOf: null,
  loading: false,
  refreshing: false,
  reload: () => new Promise((resolve) => setTimeout(resolve, 1500)),
};

const STATES: Record<string, Partial<Load>> = {
  Waiting: { data: undefined, loading: true },
  'The first load failed': { data: undefined, error: new Error(NO_NETWORK) },
  'Not found': { data: null },
  Loaded: {},
  'A reload failed': { error: new Error(NO_NETWORK) },
};

export function LoadsSection() {
  return Object.entries(STATES).map(([title, state]) => (
    <Example key={title} title={title}>
      <LoadView
        load={{ ...LOADED, ...state }}
        waiting="Loading document..."
        missing={<NotFound title="Document not found" />}
      >
        {(name) => <FileLink name={name} note="Report" onPress={() => undefined} />}
      </LoadView>
    </Example>
  ));
}
