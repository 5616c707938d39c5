import type { ThemePalette } from '@/shell/palettes';

/** The look that all fields of the sign-in forms share. The frame shows the focus in place of the browser's outline. */
export function fieldFrame(colors: ThemePalette, focused: boolean) {
  return {
    minHeight: 56,
    marginBottom: 14,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: focused ? colors.brandDark : colors.border,
    backgroundColor: colors.input,
    outlineWidth: 0,
  };
}
