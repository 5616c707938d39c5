import { UNKNOWN } from '@/screens/admin/shared/sources/SourceFailures';
import { MetaChip, MetaChips } from '@/ui/MetaChip';
import type { AdminTone } from '@/ui/theme/tones';

type Figure = [label: string, count: number | undefined, toneAboveZero?: AdminTone];

/** Shows how much open work a staff member or a team has. */
export function WorkFigures({ figures }: { figures: Figure[] }) {
  return (
    <MetaChips>
      {figures.map(([label, count, tone]) => (
        <MetaChip key={label} label={`${label}: ${count ?? UNKNOWN}`} tone={count ? tone : undefined} />
      ))}
    </MetaChips>
  );
}
