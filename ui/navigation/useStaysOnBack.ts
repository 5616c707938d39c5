import { NavigationContext } from 'expo-router/react-navigation';
import { use } from 'react';

/** Tells whether Back only leads to the tab before. Then this page, a tab itself, stays with all that was entered there. */
export function useStaysOnBack(): () => boolean {
  const navigation = use(NavigationContext);
  return () => {
    const state = navigation?.getState();
    return state?.type === 'tab' && (state.history?.length ?? 0) > 1;
  };
}
