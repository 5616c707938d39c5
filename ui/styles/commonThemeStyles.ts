import type { ThemePalette } from '@/shell/palettes';

/** Colours of a screen's recurring surfaces, without sizes: a border shows only where the caller gives it a width. */
export function createCommonThemeStyles(colors: ThemePalette) {
  return {
    screen: { backgroundColor: colors.background },
    card: { backgroundColor: colors.card, borderColor: colors.border },
    surface: { backgroundColor: colors.surface, borderColor: colors.border },
    elevated: { backgroundColor: colors.elevated, borderColor: colors.border },
    input: { backgroundColor: colors.input, borderColor: colors.border, color: colors.text },
    text: { color: colors.text },
    mutedText: { color: colors.muted },
    softText: { color: colors.soft },
    divider: { borderColor: colors.divider },
    brandSoft: { backgroundColor: colors.brandSoft, borderColor: colors.brand },
  };
}
