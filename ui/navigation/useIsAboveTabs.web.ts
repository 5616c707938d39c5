import { useNavigationContainerRef } from 'expo-router';
import {
  type NavigationState,
  NavigationRouteContext,
  type PartialState,
} from 'expo-router/react-navigation';
import { use } from 'react';

/**
 * Tells whether opening a tab closes this page. In browsers only the lowest page stays, so this is also true of tabs to which
 * another page has led.
 */
export function useIsAboveTabs(): () => boolean {
  const navigation = useNavigationContainerRef();
  const key = use(NavigationRouteContext)?.key;
  return () => key !== undefined && isAboveLowest(key, navigation.getRootState());
}

function isAboveLowest(
  key: string,
  { type, routes }: NavigationState | PartialState<NavigationState>,
): boolean {
  return routes.some(({ state, ...page }, place) => {
    const tabs = state?.type === 'tab' ? state.routes : [];
    const isHere = [page, ...tabs].some((route) => route.key === key);
    return isHere ? type === 'stack' && place > 0 : state !== undefined && isAboveLowest(key, state);
  });
}
