import {
  getCategoryLine,
  type HighlightedProject,
  type UpcomingActivity,
} from '@/screens/client/home/homeWork';
import type { OperationalTaskStatus } from '@/services/work/statusDerivation';
import { toStatusWords } from '@/values/statusWords';

export interface HeroSlide extends HighlightedProject {
  eyebrow: string;
}

const MOST_SLIDES = 4;

/** Nobody measures an activity's progress, so the ring shows an estimate by its status. */
const PROGRESS: Partial<Record<OperationalTaskStatus, number>> = {
  completed: 100,
  in_progress: 85,
  scheduled: 55,
  overdue: 35,
};
const OTHER_PROGRESS = 40;

export function buildHeroSlides(
  project: HighlightedProject | null,
  activities: readonly UpcomingActivity[],
): HeroSlide[] {
  return [
    ...(project ? [{ ...project, eyebrow: 'Project Dashboard' }] : []),
    ...activities.map((activity, index) => ({
      ...activity,
      eyebrow: index === 0 ? 'Next Up' : 'Coming Soon',
      category: getCategoryLine(activity),
      statusText: toStatusWords(activity.status),
      progress: PROGRESS[activity.status] ?? OTHER_PROGRESS,
    })),
  ].slice(0, MOST_SLIDES);
}
