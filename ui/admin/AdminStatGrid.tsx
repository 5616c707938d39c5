import { memo } from 'react';
import { useAppTheme } from '@/shell/theme';
import { AdminResponsiveGrid } from '@/ui/admin/AdminResponsiveGrid';
import { AdminStatCard, type AdminStatCardProps } from '@/ui/admin/AdminStatCard';
import { getToneColors } from '@/ui/admin/adminTones';
import { Icon, type IconName } from '@/ui/Icon';
import { space } from '@/ui/layout';
import { useIsPhone } from '@/ui/useIsPhone';

export interface AdminStat extends Omit<AdminStatCardProps, 'icon' | 'style'> {
  icon: IconName;
}

export interface AdminStatGridProps {
  /** Those that are false are left out. */
  stats: readonly (AdminStat | false)[];
  minItemWidth?: number;
  /** As many as there are cards when absent. */
  maxColumns?: number;
  /** On phones, whatever the two above say. */
  phoneColumns?: number;
}

/** A grid of stat cards from a table of them, each icon in its card's tone. */
export function AdminStatGrid({
  stats,
  minItemWidth = 180,
  maxColumns,
  phoneColumns = 2,
}: AdminStatGridProps) {
  const isPhone = useIsPhone();
  const shown = stats.filter((stat) => stat !== false);
  const gap = isPhone ? space.sm : space.md;
  return (
    <AdminResponsiveGrid
      minItemWidth={isPhone ? 0 : minItemWidth}
      maxColumns={isPhone ? phoneColumns : (maxColumns ?? shown.length)}
      gap={gap}
      style={{ marginBottom: -gap }}
    >
      {shown.map((stat) => (
        <SteadyCard key={stat.label} {...stat} />
      ))}
    </AdminResponsiveGrid>
  );
}

function IconCard({ icon, ...stat }: AdminStat) {
  const { colors } = useAppTheme();
  return (
    <AdminStatCard
      {...stat}
      icon={<Icon name={icon} size={16} color={getToneColors(stat.tone, colors).text} />}
    />
  );
}

/** Drawn again only when its own line of the table changes. The compiler sees to that everywhere but in a loop. */
const SteadyCard = memo(IconCard);
