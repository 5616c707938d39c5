import type { CompanyScope } from '@/company/companyScope';
import { type ClientScheduleItem, getClientScheduleItems } from '@/screens/client/workstreams/scheduleItems';
import {
  findWorkstreamCategory,
  searchWorkstreamCatalog,
  WORKSTREAM_CATALOG,
  type WorkstreamCategory,
} from '@/services/commercial/requests/requestTypes';
import { sortByRank } from '@/services/work/planOrder';
import { normalizeWord } from '@/values/text';

export const ALL_WORKSTREAMS = 'all';

export interface RelatedActivity {
  item: ClientScheduleItem;
  searchText: string;
  /** The ids of the workstreams that it matches. */
  workstreams: string[];
}

/** What the address asks for. Each may be empty. */
export interface WorkstreamLink {
  query: string;
  service: string;
  /** Absent when the address doesn't name it; an empty one means all. */
  focus?: string;
}

const WORKSTREAM_WORDS = WORKSTREAM_CATALOG.map(({ id, title, subtitle, services }) => ({
  id,
  words: [title, subtitle, ...services].map(normalizeWord),
}));

export async function loadRelatedActivities({ uid, companyId }: CompanyScope): Promise<RelatedActivity[]> {
  return relateActivities(await getClientScheduleItems(uid, companyId));
}

/** Open activities before completed ones, both sorted by time. */
export function relateActivities(items: readonly ClientScheduleItem[]): RelatedActivity[] {
  const byTime = sortByRank(items, ({ scheduledAtMs }) => scheduledAtMs ?? Infinity);
  const isDone = ({ status }: ClientScheduleItem) => status === 'completed';
  return [...byTime.filter((item) => !isDone(item)), ...byTime.filter(isDone)].map((item) => {
    const searchText = normalizeWord([item.category, item.title, item.description].join(' '));
    const matching = WORKSTREAM_WORDS.filter(({ words }) => words.some((word) => overlap(searchText, word)));
    return { item, searchText, workstreams: matching.map(({ id }) => id) };
  });
}

/** Whether one text contains the other. An empty `needle` matches everything. */
export function matchesText(haystack: string, needle: string): boolean {
  return overlap(normalizeWord(haystack), normalizeWord(needle));
}

function overlap(text: string, needle: string): boolean {
  return !needle || (text !== '' && (text.includes(needle) || needle.includes(text)));
}

export function getLinkedWorkstreamId({ focus, service, query }: WorkstreamLink): string {
  return (focus ?? findWorkstreamCategory(service || query)?.id) || ALL_WORKSTREAMS;
}

/** An unknown workstream doesn't filter anything. */
export function findActivities(activities: readonly RelatedActivity[], selectedId: string, term: string) {
  const isKnown = WORKSTREAM_CATALOG.some(({ id }) => id === selectedId);
  const needle = normalizeWord(term);
  return activities.filter(
    ({ workstreams, searchText }) =>
      (!isKnown || workstreams.includes(selectedId)) && overlap(searchText, needle),
  );
}

/** When a search finds nothing, the catalogue stays as it is. */
export function findWorkstreams(
  selectedId: string,
  search: string,
  link: WorkstreamLink,
): WorkstreamCategory[] {
  const isAll = selectedId === ALL_WORKSTREAMS;
  const narrow = (list: readonly WorkstreamCategory[]) => list.filter(({ id }) => isAll || id === selectedId);
  const linked = findWorkstreamCategory(link.service || link.query);
  const choices = [
    narrow(searchWorkstreamCatalog(search)),
    isAll ? [] : narrow(WORKSTREAM_CATALOG),
    linked ? [linked] : [],
    narrow(WORKSTREAM_CATALOG),
  ];
  return choices.find((list) => list.length > 0) ?? [];
}
