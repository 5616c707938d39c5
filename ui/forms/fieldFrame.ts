import { radius } from '@/ui/layout';
import type { ThemePalette } from '@/ui/theme/palettes';

/** The frame of all fields. A field that knows whether it has the focus shows it in the brand's colour. */
export function fieldFrame(colors: ThemePalette, { isFocused = false, isWrong = false } = {}) {
  const line = isWrong ? colors.danger : isFocused ? colors.brandDark : colors.border;
  return {
    minHeight: 50,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: line,
    backgroundColor: colors.input,
    ...(isFocused && {
      outlineWidth: 1,
      outlineOffset: 0,
      outlineStyle: 'solid' as const,
      outlineColor: line,
    }),
  };
}
