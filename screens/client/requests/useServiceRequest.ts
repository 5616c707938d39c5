import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { isDenied } from '@/records/errors';
import { drawId } from '@/records/writes';
import type { ServiceRequestEntries } from '@/screens/client/requests/serviceRequestEntries';
import { stopFormerMember, tellLostAccess } from '@/screens/client/shared/company/formerMember';
import type { CompanyViewer } from '@/screens/client/shared/company/useCompanyLoad';
import { submitRequest } from '@/services/commercial/requests/requestSubmission';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { useNewRecord } from '@/ui/forms/useNewRecord';
import { useRouteParam } from '@/ui/navigation/useRouteParam';
import { useAction } from '@/ui/useAction';

interface OpenForm {
  id: string;
  preset: Partial<ServiceRequestEntries>;
}

/** The form for a new request: opened by the page or by a link, closed by the client or when its request was sent. */
export function useServiceRequest({ account, scope, profile }: CompanyViewer, reload: () => Promise<void>) {
  const [form, setForm] = useState<OpenForm | null>(null);
  const newRequest = useNewRecord();

  function open(preset: Partial<ServiceRequestEntries> = {}) {
    if (!form) newRequest.forget();
    const id = drawId();
    // A form that is already open keeps what was typed.
    setForm((current) => ({ id: current?.id ?? id, preset }));
  }
  useLinkedForm(open);

  const submission = useAction(
    async (sent: OpenForm, entries: ServiceRequestEntries) => {
      if (!account) {
        notifyAlert('Authentication Required', 'Please log in again before submitting a request.');
        return;
      }
      if (stopFormerMember(profile)) return;
      const { uid, email } = account;
      const author = { uid, email, companyId: scope.companyId };
      const code = await newRequest.create(entries, (edit) => submitRequest(entries, author, edit));
      await reload();
      notifyAlert('Request Sent', `Your service request has been sent successfully.\n\nReference: ${code}`);
      // The client may have closed this form and be filling in another one.
      setForm((current) => (current?.id === sent.id ? null : current));
    },
    async (error, sent, entries) => {
      // Reopens the form with what was typed, in case the client has closed it.
      setForm((current) => current ?? { ...sent, preset: entries });
      if (await tellLostAccess()) return;
      notifyFailure(error, 'Submission Failed', describeFailure(error), 'Create request error:');
    },
  );

  return {
    form,
    sending: submission.running,
    open: () => open(),
    close: () => setForm(null),
    send: (entries: ServiceRequestEntries) => void (form && submission.run(form, entries)),
  };
}

function describeFailure(error: unknown): string {
  return isDenied(error)
    ? 'Your request could not be sent right now. Please try again or contact Tavrel if this keeps happening.'
    : 'Something went wrong while submitting your request. Please try again.';
}

/** A link can open the form with a service and a title filled in. It does so only once: the address then drops them. */
function useLinkedForm(open: (preset: Partial<ServiceRequestEntries>) => void) {
  const openCreate = useRouteParam('openCreate');
  const projectType = useRouteParam('projectType');
  const title = useRouteParam('title');
  // Not the router's own `setParams`: while the app starts, the router doesn't know this page yet.
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const isWanted = openCreate === '1' || projectType !== '' || title !== '';

  const follow = useEffectEvent(() => {
    open({ ...(projectType && { selectedRequestType: projectType }), ...(title && { title }) });
    navigation.setParams({ openCreate: undefined, projectType: undefined, title: undefined });
  });
  useEffect(() => {
    if (isWanted) follow();
  }, [isWanted]);
}
