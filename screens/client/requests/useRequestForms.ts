import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { drawId } from '@/records/writes';
import type { ServiceRequestEntries } from '@/screens/client/requests/serviceRequestEntries';
import { useRouteParam } from '@/ui/navigation/useRouteParam';

export interface RequestForm {
  id: string;
  /** What the page or a link has filled in. */
  preset: Partial<ServiceRequestEntries>;
  isHidden: boolean;
}

export type RequestForms = ReturnType<typeof useRequestForms>;

/**
 * The forms for new requests, the one in front last. Each keeps its own entries: one that is closed while it is being sent is
 * hidden, another can be begun meanwhile, and when the sending fails it is back in front.
 */
export function useRequestForms() {
  const [forms, setForms] = useState<readonly RequestForm[]>([]);
  const front = forms.findLast(({ isHidden }) => !isHidden);

  function open(preset: Partial<ServiceRequestEntries> = {}) {
    const id = drawId();
    setForms((all) =>
      // One that is open already keeps what was typed.
      front
        ? all.map((form) => (form.id === front.id ? { ...form, preset } : form))
        : [...all, { id, preset, isHidden: false }],
    );
  }
  useLinkedForm(open);

  const move = (id: string, isHidden: boolean) =>
    setForms((all) => [
      ...all.filter((form) => form.id !== id),
      ...all.flatMap((form) => (form.id === id ? { ...form, isHidden } : [])),
    ]);

  return {
    forms,
    front,
    open: () => open(),
    hide: (id: string) => move(id, true),
    bringBack: (id: string) => move(id, false),
    end: (id: string) => setForms((all) => all.filter((form) => form.id !== id)),
  };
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
