import { readDistinctTexts, readRecordShape, type RecordOf } from '@/values/recordShape';
import { toDateByMillis } from '@/values/storedTimes';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

export const TEAM_COLLECTION = 'staff_teams';

const TEAM = {
  id: normalizeText,
  name: normalizeText,
  staffIds: readDistinctTexts,
  /** Not in step with the ids: two members with the same name give one entry. */
  staffNames: readDistinctTexts,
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
  if (!name) throw new Error('Team name is required.');
  if (!staffIds[0]) throw new Error('Choose at least one staff member.');

  const givenLead = staffIds.find((id) => id === normalizeText(entries.teamLeadId));
  const teamLeadId = givenLead ?? staffIds[0];
  return {
    name,
    staffIds,
    staffNames: readDistinctTexts(entries.staffNames),
    teamLeadId,
    teamLeadName: (givenLead && textOrNull(entries.teamLeadName)) || findName(entries, teamLeadId),
  };
}

/** Looks in the lists as they were given: once an empty name is dropped, the later ones no longer match their ids. */
function findName({ staffIds, staffNames }: TeamEntries, staffId: string): string | null {
  if (staffNames?.length !== staffIds.length) return null;
  return textOrNull(staffNames[staffIds.map(normalizeText).indexOf(staffId)]);
}
