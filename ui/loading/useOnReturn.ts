import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent } from 'react';

/**
 * Tells when the screen comes to the front again, and answers how to ask whether another one covers it now. What stands
 * outside all screens is never covered.
 */
export function useOnReturn(onReturn: () => void): () => boolean {
  const navigation = use(NavigationContext);
  const tell = useEffectEvent(onReturn);
  useEffect(() => navigation?.addListener('focus', () => tell()), [navigation]);
  return () => navigation?.isFocused() === false;
}
