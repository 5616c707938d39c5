import type { TaskExecutionStatus } from '@/services/work/activities/activityRecord';
import type { IconName } from '@/ui/Icon';
import type { AdminTone } from '@/ui/theme/tones';

/** The colour and icon of an activity on staff pages, keyed by its status. */
export const EXECUTION_LOOKS: Record<TaskExecutionStatus, { tone: AdminTone; icon: IconName }> = {
  scheduled: { tone: 'default', icon: 'clipboard' },
  assigned: { tone: 'brand', icon: 'clipboard' },
  in_progress: { tone: 'brand', icon: 'clipboard' },
  submitted_for_review: { tone: 'info', icon: 'clock' },
  revision_requested: { tone: 'warning', icon: 'alert-triangle' },
  correction_requested: { tone: 'warning', icon: 'alert-triangle' },
  approved_completed: { tone: 'success', icon: 'check-circle' },
};
