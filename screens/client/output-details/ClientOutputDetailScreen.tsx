import { router } from 'expo-router';
import { OutputDetails } from '@/screens/client/output-details/OutputDetails';
import { findOutputById } from '@/screens/client/shared/outputs/clientOutputs';
import { useClientOutputs } from '@/screens/client/shared/outputs/useClientOutputs';
import { Button } from '@/ui/Button';
import { LoadView } from '@/ui/loading/LoadView';
import { NotFound } from '@/ui/loading/NotFound';
import { useLoadFailure } from '@/ui/loading/useLoadFailure';
import { useRouteParam } from '@/ui/navigation/useRouteParam';
import { Screen } from '@/ui/Screen';

const OUTPUTS = '/(client)/outputs';
const TO_FILES = { label: 'Back to Files', onPress: () => router.dismissTo(OUTPUTS) };

/** A deliverable, with the project, work phase and activity that it belongs to. */
export function ClientOutputDetailScreen() {
  // The id is only compared and never becomes part of a path, so any string is safe.
  const id = useRouteParam('id').trim();
  const outputs = useClientOutputs(id !== '');
  useLoadFailure(outputs, 'Load output detail error:');
  const output = id && outputs.data ? findOutputById(outputs.data, id) : undefined;

  let reason = 'This deliverable is no longer available or has not been released to your company.';
  if (!outputs.viewer.account) reason = 'Sign in to view this deliverable.';
  if (!id) reason = 'Deliverable ID is missing.';

  return (
    <Screen eyebrow="Deliverable" title={output?.title ?? 'Deliverable details'} back={OUTPUTS} wide>
      <LoadView
        load={{ ...outputs, data: output }}
        waiting="Loading deliverable..."
        failedText="Unable to load this deliverable right now."
        failedAction={<Button small kind="secondary" {...TO_FILES} />}
        missing={<NotFound title="Deliverable unavailable" text={reason} button={TO_FILES} />}
      >
        {(found) => <OutputDetails output={found} />}
      </LoadView>
    </Screen>
  );
}
