import { getStatusLook } from '@/screens/client/shared/delivery/statusLooks';
import type { TaskDisplayState } from '@/services/work/statusDerivation';
import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import type { AdminTone } from '@/ui/theme/tones';

/** On this page pending work is blue, except in the row of the activity that the page shows. */
export function getStateTone(state: TaskDisplayState, isSelected = false): AdminTone {
  if (state !== 'pending') return getStatusLook(state).tone;
  return isSelected ? 'brand' : 'info';
}

export function StateBadge({ state, isSelected }: { state: TaskDisplayState; isSelected?: boolean }) {
  return (
    <AdminStatusBadge
      label={getOperationalStatusLabel(state, 'client')}
      tone={getStateTone(state, isSelected)}
    />
  );
}
