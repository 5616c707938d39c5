import type { OperationalTaskStatus } from '@/services/work/statusDerivation';
import { getOperationalStatusLabel } from '@/services/work/statusLabels';
import type { ToneColors } from '@/ui/theme/tones';

// The pills of projects, work phases and activities have the same colours in both themes. Each page has a table of its
// own: they differ on purpose, in what they count as waiting.

const GREEN = { bg: '#ECFDF3', text: '#027A48', border: '#ABEFC6' };
const OLIVE = { bg: '#EEF6D6', text: '#587518', border: '#D7E8A7' };
const RED = { bg: '#FFF1F1', text: '#C0392B', border: '#FFD4D4' };
const AMBER = { bg: '#FFF7E8', text: '#B54708', border: '#F5D9A6' };
const GREY = { bg: '#F2F4F7', text: '#475467', border: '#E4E7EC' };

type ColourTable = [words: RegExp, colours: ToneColors][];

const OF_BOTH_PAGES: ColourTable = [
  [/complete|done|finished/, GREEN],
  [/progress|active|ongoing|current/, OLIVE],
  [/overdue/, RED],
];

function lookUp(table: ColourTable) {
  return (status: string) => table.find(([words]) => words.test(status))?.[1] ?? GREY;
}

export const getProjectPageColours = lookUp([...OF_BOTH_PAGES, [/correction|pending|draft|review/, AMBER]]);
export const getPhasePageColours = lookUp([...OF_BOTH_PAGES, [/pending|draft|review|scheduled/, AMBER]]);

/** The three levels of the work. */
export const LEVEL_COLOURS = {
  Project: { bg: '#EEF6D6', text: '#587518', border: '#DDECB5' },
  'Project Task': { bg: '#EAF3FF', text: '#245B9B', border: '#D5E5FF' },
  Activity: { bg: '#FFF3E6', text: '#9C570A', border: '#FFE2BD' },
} satisfies Record<string, ToneColors>;

const ACTIVITY_PAGE: Record<OperationalTaskStatus, ToneColors> = {
  scheduled: { ...LEVEL_COLOURS.Activity, bg: '#FFF8EF' },
  in_progress: LEVEL_COLOURS.Activity,
  overdue: RED,
  in_review: AMBER,
  correction_open: AMBER,
  completed: { bg: '#EAFBF0', text: '#1E7A3F', border: '#CDEFD7' },
};

/** On the activity page: its word is that of the lists. */
export function getTaskStatusUi(status: OperationalTaskStatus) {
  return { label: getOperationalStatusLabel(status), colours: ACTIVITY_PAGE[status] };
}
