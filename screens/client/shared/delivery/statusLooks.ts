import type { IconName } from '@/ui/Icon';
import type { AdminTone } from '@/ui/theme/tones';

export interface StatusLook {
  tone: AdminTone;
  icon: IconName;
}

const CURRENT: StatusLook = { tone: 'brand', icon: 'disc' };

const LOOKS = new Map<string, StatusLook>([
  ['completed', { tone: 'success', icon: 'check-circle' }],
  ['overdue', { tone: 'danger', icon: 'alert-triangle' }],
  ['current', CURRENT],
  ['in_progress', CURRENT],
]);

const WAITING: StatusLook = { tone: 'default', icon: 'clock' };

/** For the display state or the operational status of an activity or a work phase. */
export function getStatusLook(status: string): StatusLook {
  return LOOKS.get(status) ?? WAITING;
}
