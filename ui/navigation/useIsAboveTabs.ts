import { NavigationContext, NavigationRouteContext } from 'expo-router/react-navigation';
import { use } from 'react';

/** Tells whether opening a tab closes this page: it lies above the tabs, or above the page with which the app was opened. */
export function useIsAboveTabs(): () => boolean {
  const navigation = use(NavigationContext);
  const key = use(NavigationRouteContext)?.key;
  return () => {
    const state = key ? navigation?.getState() : undefined;
    return state?.type === 'stack' && state.routes[0]?.key !== key;
  };
}
