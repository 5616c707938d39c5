import { fieldFrame as formFieldFrame } from '@/ui/forms/fieldFrame';
import type { ThemePalette } from '@/ui/theme/palettes';

/** Fields of the sign-in forms look like all others, with more room. */
export function fieldFrame(colors: ThemePalette, isFocused: boolean) {
  return { ...formFieldFrame(colors, { isFocused }), minHeight: 56, marginBottom: 14, borderRadius: 16 };
}
