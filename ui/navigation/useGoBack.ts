import { useRouter, type Href } from 'expo-router';

/** Returns a function that goes back to where the user came from, or to `home` if the page was opened by a link. */
export function useGoBack(home: Href) {
  const router = useRouter();
  return () => {
    if (router.canGoBack()) router.back();
    else router.replace(home);
  };
}
