import type { StaffTeam, TeamEntries } from '@/services/staff/teams/teamRecord';
import type { StaffOption } from '@/services/work/activities/activityReads';

export interface TeamFormEntries {
  /** The team under edit; null for a new one. */
  team: StaffTeam | null;
  name: string;
  /** In the order in which they were chosen. */
  staffIds: string[];
  teamLeadId: string;
}

export function toTeamFormEntries(team: StaffTeam | null): TeamFormEntries {
  return { team, name: team?.name ?? '', staffIds: team?.staffIds ?? [], teamLeadId: team?.teamLeadId ?? '' };
}

export function toggleMember(entries: TeamFormEntries, staffId: string): TeamFormEntries {
  const others = entries.staffIds.filter((id) => id !== staffId);
  const staffIds = others.length < entries.staffIds.length ? others : [...others, staffId];
  return { ...entries, staffIds, teamLeadId: entries.teamLeadId || staffId };
}

/** The chosen one while he is a member, else the first member. */
export function getEffectiveLeadId({ staffIds, teamLeadId }: TeamFormEntries): string | undefined {
  return staffIds.includes(teamLeadId) ? teamLeadId : staffIds[0];
}

export function toTeamToSave(entries: TeamFormEntries, roster: readonly StaffOption[]): TeamEntries {
  const { team, staffIds } = entries;
  const members = roster.filter(({ id }) => staffIds.includes(id));
  const teamLeadId = getEffectiveLeadId(entries);
  // The roster no longer knows the name of a lead who has left.
  const storedLeadName = team?.teamLeadId === teamLeadId ? team?.teamLeadName : null;
  return {
    name: entries.name.trim(),
    staffIds,
    staffNames: members.map(({ displayName }) => displayName),
    teamLeadId,
    teamLeadName: members.find(({ id }) => id === teamLeadId)?.displayName ?? storedLeadName,
  };
}
