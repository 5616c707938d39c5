import { Line } from '@/screens/admin/request-details/parts/Box';
import { WorkspaceCard } from '@/screens/admin/request-details/parts/WorkspaceCard';
import type { Workspace } from '@/screens/admin/request-details/state/useWorkspace';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';

interface IncompleteProposalCardProps {
  workspace: Workspace;
  onOpenCommercial: () => void;
}

/** Lists what is still missing from a proposal, for administrators who can still complete it. */
export function IncompleteProposalCard({ workspace, onOpenCommercial }: IncompleteProposalCardProps) {
  const { isAdminProposal, isLiveProject, isLockedAfterApproval, readiness } = workspace.flags;
  if (
    !workspace.mayManage ||
    !isAdminProposal ||
    isLiveProject ||
    isLockedAfterApproval ||
    readiness.isComplete
  )
    return null;
  return (
    <WorkspaceCard title="Complete Commercial & Timeline" icon="alert-circle">
      <Line>
        This proposal cannot be sent to the client until scope, execution plan, commercial terms, timeline,
        and quotation document are complete.
      </Line>
      <Notice>{`Missing: ${readiness.missingFields.join(', ')}`}</Notice>
      <ButtonRow>
        <Button
          small
          kind="secondary"
          icon="arrow-down"
          label="Open Commercial & Timeline"
          disabled={workspace.isBusy}
          onPress={onOpenCommercial}
        />
      </ButtonRow>
    </WorkspaceCard>
  );
}
