import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import type { ToneColors } from '@/ui/theme/tones';

/** A status or level in colours of its own, with its words as they are given. */
export function WorkPill({ label, colours }: { label: string; colours: ToneColors }) {
  return (
    <AdminStatusBadge
      label={label}
      style={{ backgroundColor: colours.bg, borderColor: colours.border }}
      textStyle={{ color: colours.text, textTransform: 'none' }}
    />
  );
}
