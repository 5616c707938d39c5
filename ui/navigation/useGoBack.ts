import { useRouter, type Href } from 'expo-router';

/** Goes back to where the user came from, or to `home` when the screen was opened by a link. */
export function useGoBack(home: Href) {
  const router = useRouter();
  return () => {
    if (router.canGoBack()) router.back();
    else router.replace(home);
  };
}
