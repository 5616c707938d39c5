import type { ClientOutputLevel } from '@/screens/client/shared/documents/documentLinks';
import { groupOutputsByProject } from '@/screens/client/shared/outputs/clientOutputs';
import { type ClientOutputItem, LEVEL_LABELS } from '@/screens/client/shared/outputs/outputItem';
import { matchesSearch } from '@/values/search';

export type LevelFilter = ClientOutputLevel | 'all';

/** Returns the filter chips with their counts. The counts include deliverables without a project, which the list doesn't show. */
export function countLevels(outputs: readonly ClientOutputItem[]) {
  return (['all', 'project', 'job', 'task'] as const).map((value) => ({
    value,
    label: value === 'all' ? 'All' : `${LEVEL_LABELS[value]}s`,
    count: outputs.filter(({ level }) => value === 'all' || level === value).length,
  }));
}

export function findGroups(outputs: readonly ClientOutputItem[], filter: LevelFilter, search: string) {
  const found = outputs.filter(
    ({ title, subtitle, fileName, level, source, project, job, task }) =>
      (filter === 'all' || level === filter) &&
      matchesSearch(
        search,
        title,
        subtitle,
        fileName,
        level,
        source,
        project?.title,
        job?.title,
        task?.title,
      ),
  );
  return groupOutputsByProject(found);
}
