import { useState } from 'react';
import type { Row } from '@/records/storedRecords';
import { Line } from '@/screens/admin/request-details/parts/Box';
import { WorkspaceCard } from '@/screens/admin/request-details/parts/WorkspaceCard';
import { RaiseConcernModal } from '@/screens/admin/shared/concerns/RaiseConcernModal';
import { useAuth } from '@/session/AuthProvider';
import { Button } from '@/ui/Button';
import { firstText, normalizeText } from '@/values/text';

/** Lets every administrator who can open this page raise a concern about the request, whatever the request's status. */
export function ConcernsCard({ request, title }: { request: Row<'project_requests'>; title: string }) {
  const { firebaseUser } = useAuth();
  const [isRaising, setRaising] = useState(false);
  return (
    <WorkspaceCard title="Concerns & Blockers" icon="alert-triangle">
      <Line>
        Use concerns for formal blockers or client action required. Use messages for general communication.
      </Line>
      <Button kind="secondary" label="Raise Concern" onPress={() => setRaising(true)} />
      <RaiseConcernModal
        visible={isRaising}
        title="Raise Request Concern"
        subtitle="Send a concern to the client about this service request. They will be notified and can respond directly."
        contextLabel={`Request: ${title}`}
        context={{
          clientId: normalizeText(request.clientId),
          companyId: firstText(request.companyId, request.clientId),
          requestId: request.id,
          projectTitle: title,
        }}
        adminUid={firebaseUser?.uid ?? ''}
        onClose={() => setRaising(false)}
      />
    </WorkspaceCard>
  );
}
