import { useRef, useState } from 'react';
import type { CompanyRow } from '@/company/companyRows';
import { learnFrom } from '@/records/edits';
import { Refusal } from '@/records/refusals';
import { stripUndefined } from '@/records/stripUndefined';
import { drawId } from '@/records/writes';
import {
  asBegun,
  type ClientRequests,
  type RequestDraft,
  withStoredFields,
} from '@/screens/admin/client-jobs/clientRequestsData';
import type { ClientAccount } from '@/screens/admin/shared/clients/clientAccount';
import { getCompanyName, getPrimaryName } from '@/screens/admin/shared/clients/clientNames';
import { ActivationRefusal, activateRequestDirectly } from '@/services/commercial/projects/directActivation';
import { type RequestSave, saveRequestStatusAndNotes } from '@/services/commercial/requests/requestSaving';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import type { Loaded } from '@/ui/loading/useLoad';
import { normalizeText } from '@/values/text';

interface RequestActionsInput extends ClientAccount, Pick<Loaded<ClientRequests>, 'change' | 'reload'> {
  /** Called once these entries of a request have been stored. */
  settle: (requestId: string, stored: RequestDraft) => void;
}

type Known = NonNullable<RequestSave['known']>;

/**
 * Saves and activates requests, several at a time but each only once. What is running, the ids that were drawn and what
 * failed presses have taught are kept here, because the cards come and go with the search.
 */
export function useRequestActions({ profile, scope, change, reload, settle }: RequestActionsInput) {
  const [busyIds, setBusyIds] = useState<readonly string[]>([]);
  const running = useRef(new Set<string>());
  const projectIds = useRef(new Map<string, string>());
  const knownById = useRef(new Map<string, Known>());

  /** `store` returns the fields that it has written. */
  async function run(
    requestId: string,
    draft: RequestDraft,
    store: (known: Known) => Promise<object>,
  ): Promise<boolean> {
    if (running.current.has(requestId)) return false;
    running.current.add(requestId);
    setBusyIds([...running.current]);
    const known = knownById.current.get(requestId) ?? [];
    const sent = stripUndefined({ status: draft.status, adminNotes: draft.notes });
    await store(known)
      .then(
        (fields) => {
          knownById.current.delete(requestId);
          return change((shown) => withStoredFields(shown, requestId, fields));
        },
        (error: unknown) => {
          knownById.current.set(requestId, [...known, ...learnFrom(error, sent)]);
          throw error;
        },
      )
      .finally(() => {
        running.current.delete(requestId);
        setBusyIds([...running.current]);
      });
    settle(requestId, draft);
    return true;
  }

  function handleSaveJob(shown: CompanyRow<'project_requests'>, draft: RequestDraft = {}) {
    const { status, notes } = draft;
    run(shown.id, draft, (known) =>
      saveRequestStatusAndNotes({
        shown: asBegun(shown, draft),
        status,
        notes,
        known,
        companyId: scope.companyId,
      }),
    ).then(
      (hasRun) => hasRun && notifyAlert('Saved', 'Project Task updated successfully.'),
      (error: unknown) => {
        notifyFailure(error, 'Error', 'Failed to update project task.', 'Save job error:');
        // After a refusal the page is behind.
        void reload();
      },
    );
  }

  function handleActivateProject(shown: CompanyRow<'project_requests'>, draft: RequestDraft = {}) {
    const client = {
      uid: scope.uid,
      companyId: normalizeText(profile?.companyId),
      name: getPrimaryName(profile),
      companyName: getCompanyName(profile),
    };
    const projectId = projectIds.current.get(shown.id) ?? drawId();
    projectIds.current.set(shown.id, projectId);
    run(shown.id, draft, (known) =>
      activateRequestDirectly({ shown: asBegun(shown, draft), projectId, notes: draft.notes, known, client }),
    ).then(
      (hasRun) => hasRun && notifyAlert('Activated', 'This request is now an active project.'),
      (error: unknown) => {
        if (error instanceof Refusal) notifyAlert(titleOf(error), error.message);
        else notifyFailure(error, 'Error', 'Failed to activate this project.', 'Activate project error:');
        void reload();
      },
    );
  }

  return { busyIds, handleSaveJob, handleActivateProject };
}

function titleOf(refusal: Refusal): string {
  return refusal instanceof ActivationRefusal ? refusal.title : 'Not ready';
}
