import { type FontSource, useFonts } from 'expo-font';

const FONTS: Record<string, unknown> = {
  Poppins: require('@/assets/fonts/Poppins-Regular.ttf'),
  'Poppins-Medium': require('@/assets/fonts/Poppins-Medium.ttf'),
  'Poppins-SemiBold': require('@/assets/fonts/Poppins-SemiBold.ttf'),
  'Poppins-Bold': require('@/assets/fonts/Poppins-Bold.ttf'),
  'Poppins-ExtraBold': require('@/assets/fonts/Poppins-ExtraBold.ttf'),
};

/** True once the app's fonts can be used, or can't be had: the app then goes on in the platform's own. */
export function useAppFonts(): boolean {
  const [loaded, error] = useFonts(FONTS as Record<string, FontSource>);
  return loaded || error !== null;
}
