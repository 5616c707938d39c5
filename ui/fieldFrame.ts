import type { ThemePalette } from '@/shell/palettes';
import { radius } from '@/ui/layout';

/** The look of everything that takes an entry. Its border shows the focus in place of the browser's outline. */
export function fieldFrame(colors: ThemePalette, { isFocused = false, isWrong = false } = {}) {
  return {
    minHeight: 50,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: isWrong ? colors.danger : isFocused ? colors.brandDark : colors.border,
    backgroundColor: colors.input,
    outlineWidth: 0,
  };
}
