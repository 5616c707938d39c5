import type { ThemePalette } from '@/shell/palettes';
import { fieldFrame as formFieldFrame } from '@/ui/forms/fieldFrame';

/** Fields of the sign-in forms look like all others, with more room. */
export function fieldFrame(colors: ThemePalette, isFocused: boolean) {
  return { ...formFieldFrame(colors, { isFocused }), minHeight: 56, marginBottom: 14, borderRadius: 16 };
}
