import { messageOf } from '@/records/errors';
import { Box, Line, Lines } from '@/screens/admin/request-details/parts/Box';
import { Cells } from '@/screens/admin/request-details/parts/Cells';
import { WorkspaceCard } from '@/screens/admin/request-details/parts/WorkspaceCard';
import { PLAN_ENTRIES } from '@/screens/admin/request-details/state/entries';
import type { Workspace } from '@/screens/admin/request-details/state/useWorkspace';
import { readRequestTerms } from '@/services/commercial/quotations/requestTerms';
import {
  copyWorkPackage,
  derivePreviousWorkSource,
  type PreviousWorkSource,
  readWorkPackage,
} from '@/services/commercial/requests/previousWork';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { MetaChip } from '@/ui/MetaChip';
import { pick } from '@/values/isSame';

const LABELS = { project: 'Previous Project', request: 'Previous Request', none: 'Previous Work' };

const BY_CREATOR = {
  client: {
    'Created by': 'Client',
    'Copied into this request':
      'title, description, service type, recurrence preference, and safe operational details',
    'Next step': 'Review and complete proposal package before sending to client.',
  },
  admin: {
    'Created by': 'Admin',
    'Copied into this request':
      'title, description, scope, execution plan, commercial & timeline details, and supporting document metadata',
    'Next step':
      'Review the copied package and update any details that need adjustment before sending to client.',
  },
};

/** The form fields that are overwritten when an earlier request or project is copied into this request. */
const PACKAGE_ENTRIES = [
  ...PLAN_ENTRIES,
  'scopeSummary',
  'scopeSummaryFile',
  'executionPlan',
  'executionPlanFile',
  'currency',
  'amount',
  'estimatedDuration',
  'targetCompletionDate',
] as const;

/** The earlier request or project that this request is based on, if any, with a button to copy its details. */
export function PreviousWorkCard({ workspace }: { workspace: Workspace }) {
  const source = derivePreviousWorkSource(workspace.request);
  if (!source) return null;
  const { type, title, requestId, projectId } = source;
  const { 'Next step': nextStep, ...origin } = BY_CREATOR[source.createdBy];
  const basedOn = `Based on ${LABELS[type ?? 'none']}`;
  return (
    <WorkspaceCard title="Previous Work Source" icon="rotate-ccw" aside={<MetaChip label={basedOn} />}>
      <Box title={basedOn}>
        <Line>{`${source.createdBy === 'admin' ? 'Tavrel' : 'This client'} started this request using details from ${title}.`}</Line>
        <Lines lines={{ ...origin, 'Next step': workspace.mayManage && nextStep }} />
      </Box>
      <Cells
        cells={[
          { label: 'Source type', value: type ?? 'Not recorded' },
          { label: 'Source title', value: title },
        ]}
      />
      <Lines lines={{ 'Previous Request ID': requestId, 'Previous Project ID': projectId }} />
      {(requestId || projectId) && (
        <ButtonRow>
          <Button
            small
            kind="secondary"
            icon="arrow-up-right"
            label={requestId ? 'Open Previous Request' : 'Open Previous Project'}
            to={requestId ? `/(admin)/requests/${requestId}` : `/(admin)/projects/${projectId}`}
          />
          {workspace.mayManage && <PackageButton workspace={workspace} source={source} />}
        </ButtonRow>
      )}
    </WorkspaceCard>
  );
}

function PackageButton({ workspace, source }: { workspace: Workspace; source: PreviousWorkSource }) {
  const { request, form } = workspace;
  const kind = source.requestId ? 'request' : 'project';
  const label = `Use Full ${LABELS[kind]} Package`;

  async function copy() {
    const copied = await readWorkPackage(source);
    await form.send(
      ({ known }) => copyWorkPackage(request, copied, known),
      pick(readRequestTerms(copied.fields), PACKAGE_ENTRIES),
    );
    await workspace.showStored(copied.fields);
    form.forget(PACKAGE_ENTRIES);
  }

  function ask() {
    workspace.askPassword({
      title: label,
      message: `Enter your admin password to copy the saved scope, execution plan, support file metadata, quotation draft metadata, commercial terms, timeline, and recurrence setup from the previous ${kind} into this request draft.`,
      confirmLabel: 'Use Package',
      onConfirm: () => workspace.action.run('copy', copy),
      done: ['Package copied', `The previous ${kind} package has been copied into this request draft.`],
      failed: (error) => {
        void workspace.reload();
        return ['Copy failed', messageOf(error, 'The previous package could not be copied right now.')];
      },
      staysOnFailure: true,
    });
  }

  return (
    <Button small kind="secondary" icon="copy" label={label} disabled={workspace.isBusy} onPress={ask} />
  );
}
