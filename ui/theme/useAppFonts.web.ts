/** The web page itself loads the fonts, in small files, before the app. */
export function useAppFonts(): boolean {
  return true;
}
