import { NavigationContext } from 'expo-router/react-navigation';
import { use, useSyncExternalStore } from 'react';

/** Whether no other page covers this one. Unlike the router's `useIsFocused`, it also works outside pages. */
export function useIsInFront(): boolean {
  const navigation = use(NavigationContext);
  return useSyncExternalStore(
    (onChange) => {
      const stops = [navigation?.addListener('focus', onChange), navigation?.addListener('blur', onChange)];
      return () => stops.forEach((stop) => stop?.());
    },
    () => navigation?.isFocused() ?? true,
  );
}
