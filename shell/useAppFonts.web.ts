/** The web page itself brings the fonts, in small files, before the app has loaded. */
export function useAppFonts(): boolean {
  return true;
}
