import type { Row } from '@/records/storedRecords';
import type { StaffTeam } from '@/services/staff/teams/teamRecord';
import { readPlacedScheduleRows, type StaffOption } from '@/services/work/activities/activityReads';
import {
  getExecutionStatusLabel,
  getNamedStaffIds,
  getTaskExecutionStatus,
} from '@/services/work/activities/activityRecord';
import { deriveOverdueSeverity } from '@/services/work/activities/overdueSeverity';
import { isCorrectionPending } from '@/services/work/statusDerivation';
import { toMillis } from '@/values/storedTimes';
import { firstText, normalizeText } from '@/values/text';

/** An activity that isn't approved yet, judged once for all the cards that show it. */
export interface OpenActivity {
  id: string;
  title: string;
  /** Its project and its work phase. */
  place: string;
  /** Those whom it names itself. */
  staffIds: string[];
  teamId: string;
  /** Its day has passed and it is with the staff, if only for a correction: they can be asked for an update. */
  isOverdue: boolean;
  isInReview: boolean;
  isInCorrection: boolean;
  /** How late it is, else where it stands. */
  statusLabel: string;
}

/** The open work of a staff member or a team. */
export interface WorkShare {
  tasks: OpenActivity[];
  overdueCount: number;
  reviewCount: number;
  correctionCount: number;
}

export interface Workload {
  byStaff: Map<string, WorkShare>;
  byTeam: Map<string, WorkShare>;
  /** What names only people who have left: nobody may work on it. */
  nobodys: WorkShare;
}

export async function loadOpenActivities(): Promise<OpenActivity[]> {
  return listOpenActivities(await readPlacedScheduleRows(), new Date());
}

/** The overdue ones first, then by their day; those without one come last. */
export function listOpenActivities(rows: readonly Row<'project_schedules'>[], now: Date): OpenActivity[] {
  const judged = rows.flatMap((row) => {
    const status = getTaskExecutionStatus(row);
    if (status === 'approved_completed') return [];
    const isInReview = status === 'submitted_for_review';
    const { isOverdue, label } = deriveOverdueSeverity(row, now);
    const activity: OpenActivity = {
      id: row.id,
      title: normalizeText(row.title),
      place: `${firstText(row.projectTitle, 'Project')} · ${firstText(row.jobTitle, 'Project Task')}`,
      staffIds: getNamedStaffIds(row),
      teamId: normalizeText(row.assignedTeamId),
      isOverdue,
      isInReview,
      isInCorrection: isCorrectionPending(row),
      statusLabel: isOverdue ? label : getExecutionStatusLabel(status),
    };
    return { activity, time: toMillis(row.scheduledDate || row.scheduledFor) || Number.MAX_SAFE_INTEGER };
  });
  return judged
    .sort(
      (one, other) =>
        Number(other.activity.isOverdue) - Number(one.activity.isOverdue) || one.time - other.time,
    )
    .map(({ activity }) => activity);
}

/**
 * An activity belongs to everybody it names, and to the present members of its team while that is active. Once all whom it
 * names have left, nobody may work on it until it is assigned anew, whoever is in its team by then.
 */
export function shareOutWork(
  staffMembers: readonly StaffOption[],
  teams: readonly StaffTeam[],
  activities: readonly OpenActivity[],
): Workload {
  const [byStaff, byTeam, nobodys] = [openShares(staffMembers), openShares(teams), openShare()];
  const membersOf = new Map(teams.map(({ id, staffIds }) => [id, staffIds]));
  for (const activity of activities) {
    addTo(byTeam.get(activity.teamId), activity);
    if (activity.staffIds.length > 0 && !activity.staffIds.some((staffId) => byStaff.has(staffId))) {
      addTo(nobodys, activity);
      continue;
    }
    const staffIds = new Set([...activity.staffIds, ...(membersOf.get(activity.teamId) ?? [])]);
    for (const staffId of staffIds) addTo(byStaff.get(staffId), activity);
  }
  return { byStaff, byTeam, nobodys };
}

function openShares(owners: readonly { id: string }[]): Map<string, WorkShare> {
  return new Map(owners.map(({ id }) => [id, openShare()]));
}

function openShare(): WorkShare {
  return { tasks: [], overdueCount: 0, reviewCount: 0, correctionCount: 0 };
}

function addTo(share: WorkShare | undefined, activity: OpenActivity) {
  if (!share) return;
  share.tasks.push(activity);
  share.overdueCount += Number(activity.isOverdue);
  share.reviewCount += Number(activity.isInReview);
  share.correctionCount += Number(activity.isInCorrection);
}

/** The names of each member's teams. Who is in none has no entry. */
export function groupTeamsByStaff(teams: readonly StaffTeam[]): Map<string, string[]> {
  const names = new Map<string, string[]>();
  for (const { name, staffIds } of teams) {
    for (const staffId of staffIds) names.set(staffId, [...(names.get(staffId) ?? []), name].filter(Boolean));
  }
  return names;
}
