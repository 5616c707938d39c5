import { CATEGORY_LOOKS } from '@/screens/client/shared/documents/categoryLooks';
import type { ShownCategory } from '@/services/commercial/documents/shownCategory';
import { IconTile } from '@/ui/IconTile';
import { useAppTheme } from '@/ui/theme/theme';

/** A category's icon on a tinted square. */
export function CategoryTile({ category }: { category: ShownCategory }) {
  const { isDark } = useAppTheme();
  const { icon, tone, tint, ground } = CATEGORY_LOOKS[category];
  return <IconTile icon={icon} tone={tone} {...(!isDark && { fill: ground, ink: tint })} />;
}
