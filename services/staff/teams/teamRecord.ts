import { checkEdit, type Edit, editList } from '@/records/edits';
import { Refusal } from '@/records/refusals';
import {
  readDistinctTexts,
  readRecordShape,
  readTexts,
  type RecordOf,
  type Loosely,
} from '@/values/recordShape';
import { toDateByMillis } from '@/values/storedTimes';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

export const TEAM_COLLECTION = 'staff_teams';

const TEAM = {
  id: normalizeText,
  name: normalizeText,
  staffIds: readDistinctTexts,
  /** In the order of the ids. Older teams lack the names of some members. */
  staffNames: readTexts,
  teamLeadId: textOrNull,
  teamLeadName: textOrNull,
  isActive: (value: unknown) => value !== false,
  /** The activity whose assignment made this team. */
  sourceTaskId: textOrNull,
  sourceProjectId: textOrNull,
  sourceJobId: textOrNull,
  createdBy: textOrNull,
  updatedBy: textOrNull,
  createdAt: toDateByMillis,
  updatedAt: toDateByMillis,
};

export type StaffTeam = RecordOf<typeof TEAM>;

declare module '@/records/storedRecords' {
  interface StoredRecords {
    staff_teams: Loosely<StaffTeam>;
  }
}

export function cleanTeam(stored: object): StaffTeam {
  return readRecordShape(TEAM, stored);
}

export interface TeamEntries {
  name: string;
  staffIds: readonly string[];
  /** In the order of the ids. */
  staffNames?: readonly OptionalText[];
  /** The first member leads unless this is one of them. */
  teamLeadId?: OptionalText;
  teamLeadName?: OptionalText;
}

/** What creating and changing a team both store. Throws when something is missing. */
export function describeTeam(entries: TeamEntries) {
  const name = normalizeText(entries.name);
  const staffIds = readDistinctTexts(entries.staffIds);
  if (!name) throw new Refusal('Team name is required.');
  if (!staffIds[0]) throw new Refusal('Choose at least one staff member.');

  const givenLead = staffIds.find((id) => id === normalizeText(entries.teamLeadId));
  const teamLeadId = givenLead ?? staffIds[0];
  return {
    name,
    staffIds,
    staffNames: findNames(entries, staffIds),
    teamLeadId,
    teamLeadName: (givenLead && textOrNull(entries.teamLeadName)) || findName(entries, teamLeadId),
  };
}

/** Looks in the lists as they were given: once an empty name is dropped, the later ones no longer match their ids. */
function findName({ staffIds, staffNames }: TeamEntries, staffId: string): string | null {
  if (staffNames?.length !== staffIds.length) return null;
  return textOrNull(staffNames[staffIds.map(normalizeText).indexOf(staffId)]);
}

function findNames(entries: TeamEntries, staffIds: readonly string[]): string[] {
  const names = staffIds.map((id) => findName(entries, id));
  return names.every((name) => name !== null) ? names : readDistinctTexts(entries.staffNames);
}

/** A stored team with what a form has changed of what its user knows of it. Colleagues may have changed the rest. */
export function mergeTeam(stored: StaffTeam, { entries, known }: Edit<TeamEntries>): TeamEntries {
  const { name, teamLeadId } = checkEdit<Pick<TeamEntries, 'name' | 'teamLeadId'>>(
    // Whoever names no lead leaves him as he is.
    { entries: { name: entries.name, teamLeadId: entries.teamLeadId ?? stored.teamLeadId }, known },
    stored,
    { name: 'The team name', teamLeadId: 'The team lead' },
    (entry) => normalizeText(entry === stored.teamLeadId ? stored.teamLeadName : entry),
  );
  const staffIds = editList(
    entries.staffIds,
    known.flatMap((before) => (before.staffIds ? [before.staffIds] : [])),
    stored.staffIds,
  );
  return {
    name: name ?? stored.name,
    staffIds,
    staffNames: staffIds.map((id) => findName(entries, id) ?? findName(stored, id)),
    teamLeadId: teamLeadId ?? stored.teamLeadId,
    teamLeadName: teamLeadId ? entries.teamLeadName : stored.teamLeadName,
  };
}
