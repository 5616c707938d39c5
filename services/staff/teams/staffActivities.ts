import { collection, query, where } from 'firebase/firestore';
import { getTeamsForStaff } from '@/services/staff/teams/staffTeams';
import { db } from '@/session/backend';
import { readRecords, type Row } from '@/session/reads';
import { toMillis } from '@/values/storedTimes';
import { normalizeText, type OptionalText } from '@/values/text';

/** The activities that name a staff member or one of these teams of his: each once, as it is stored. */
export async function readAssignedActivityRows(
  staffId: string,
  teams: readonly { id: string }[],
): Promise<Row[]> {
  const filters = [
    where('assignedStaffId', '==', staffId),
    where('assignedStaffIds', 'array-contains', staffId),
    ...teams.map(({ id }) => where('assignedTeamId', '==', id)),
  ];
  const answers = await Promise.all(
    filters.map((filter) => readRecords(query(collection(db, 'project_schedules'), filter))),
  );
  return [...new Map(answers.flat().map((row) => [row.id, row])).values()];
}

/** What a staff member's message can be about: the latest first, those without a date last and by title. */
export async function listStaffMessageActivities(staffId: OptionalText): Promise<Row[]> {
  const id = normalizeText(staffId);
  if (!id) return [];
  const rows = await readAssignedActivityRows(id, await getTeamsForStaff(id));
  return rows.sort((one, other) => {
    const [first, second] = [getScheduledTime(one), getScheduledTime(other)];
    return first || second
      ? second - first
      : normalizeText(one.title).localeCompare(normalizeText(other.title));
  });
}

function getScheduledTime(row: Row): number {
  return toMillis(row.scheduledDate || row.scheduledFor);
}
