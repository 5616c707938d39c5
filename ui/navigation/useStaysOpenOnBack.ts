import { NavigationContext } from 'expo-router/react-navigation';
import { use } from 'react';

/** Returns a function that says whether Back only switches to the previous tab. If so, this page stays open with its entries. */
export function useStaysOpenOnBack(): () => boolean {
  const navigation = use(NavigationContext);
  return () => {
    const state = navigation?.getState();
    return state?.type === 'tab' && (state.history?.length ?? 0) > 1;
  };
}
