import { orderBy, query, serverTimestamp, where, type QueryConstraint } from 'firebase/firestore';
import {
  cleanTeam,
  describeTeam,
  mergeTeam,
  TEAM_COLLECTION,
  type StaffTeam,
  type TeamEntries,
} from '@/services/staff/teams/teamRecord';
import { queueAppAuditEvent } from '@/session/auditEvents';
import { REPEATABLE } from '@/session/marks';
import { recordAt, recordsIn } from '@/session/places';
import { readRecords } from '@/session/reads';
import { guardEntries } from '@/session/sharedEntries';
import { rememberNewRecords } from '@/session/unheardSteps';
import { changeRecords, commitWrites, createInStep, drawId } from '@/session/writes';
import { isSame } from '@/values/isSame';
import { normalizeText, textOrNull, type OptionalText } from '@/values/text';

export interface NewStaffTeam extends TeamEntries {
  /** From `drawId`, once for each filled form: then a second try stores no second team. */
  teamId?: string;
  createdBy?: OptionalText;
  sourceTaskId?: OptionalText;
  sourceProjectId?: OptionalText;
  sourceJobId?: OptionalText;
}

export interface StaffTeamUpdate extends TeamEntries {
  teamId: string;
  /** True when absent, even if the team was inactive. */
  isActive?: boolean;
  updatedBy?: OptionalText;
  /** The team as the form began with it: then only what differs from it is changed. */
  begun?: StaffTeam | null;
}

const findCorrected = rememberNewRecords<ReturnType<typeof describeTeam>>();

/** Returns the team's id. A later try with the same id stores what was entered again since. */
export async function createStaffTeam(input: NewStaffTeam): Promise<string> {
  const team = describeTeam(input);
  const teamId = input.teamId || drawId();
  const createdBy = textOrNull(input.createdBy);
  const path = `${TEAM_COLLECTION}/${teamId}` as const;
  const corrected = findCorrected(teamId, team);
  const begun = {
    sourceTaskId: textOrNull(input.sourceTaskId),
    sourceProjectId: textOrNull(input.sourceProjectId),
    sourceJobId: textOrNull(input.sourceJobId),
    createdBy,
    createdAt: serverTimestamp(),
  };
  const isNew = await createInStep(path, async (transaction, stored) => {
    if (!stored) transaction.set(recordAt(path), { ...team, isActive: true, ...stamp(createdBy), ...begun });
    else if (!isSame(corrected, {}))
      transaction.update(recordAt(path), { ...corrected, ...stamp(createdBy) });
  });
  const summary = `${team.name} was created with ${team.staffIds.length} staff member(s).`;
  if (isNew) audit('created', { actorUid: createdBy, entityId: teamId, entityLabel: team.name, summary });
  return teamId;
}

const sharedEntries = guardEntries({ name: 'The team name', teamLeadName: 'The team lead' });

/** Members are merged. A name and a lead can't be. */
function checkTeam(stored: StaffTeam, update: StaffTeamUpdate, begun: StaffTeam) {
  const changed = {
    ...(update.name !== begun.name && { name: update.name }),
    ...(update.teamLeadId !== begun.teamLeadId && { teamLeadName: update.teamLeadName }),
  };
  sharedEntries.check(stored.id, { changed, shown: begun, stored });
}

export async function updateStaffTeam(update: StaffTeamUpdate): Promise<void> {
  const teamId = requireTeamId(update.teamId);
  const { begun } = update;
  const isActive = update.isActive !== false;
  const name = await changeRecords(async (transaction) => {
    const record = recordAt(`${TEAM_COLLECTION}/${teamId}`);
    const stored = begun && cleanTeam({ ...(await transaction.get(record)).data(), id: teamId });
    if (stored && !stored.isActive) throw new Error('This team has been deactivated meanwhile.');
    if (stored) checkTeam(stored, update, begun);
    const team = describeTeam(stored ? mergeTeam(stored, update, begun) : update);
    transaction.update(record, { ...team, isActive, ...stamp(update.updatedBy) });
    return { result: team.name, mark: REPEATABLE };
  });
  sharedEntries.noteStored(teamId);
  const summary = `${name} team settings were updated.`;
  audit('updated', { actorUid: update.updatedBy, entityId: teamId, entityLabel: name, summary });
}

/** The team's activities keep naming it, but its members no longer find them. */
export async function deactivateStaffTeam(givenId: string, adminUid?: OptionalText): Promise<void> {
  const teamId = requireTeamId(givenId);
  await change(teamId, { isActive: false }, adminUid);
  audit('deactivated', { actorUid: adminUid, entityId: teamId, summary: 'A staff team was deactivated.' });
}

/** All active teams, the last changed first. */
export function listStaffTeams(): Promise<StaffTeam[]> {
  return readActiveTeams(orderBy('updatedAt', 'desc'));
}

/** The active teams that a staff member belongs to. */
export async function getTeamsForStaff(staffId: OptionalText): Promise<StaffTeam[]> {
  const id = normalizeText(staffId);
  return id ? readActiveTeams(where('staffIds', 'array-contains', id)) : [];
}

async function readActiveTeams(constraint: QueryConstraint): Promise<StaffTeam[]> {
  const rows = await readRecords(query(recordsIn(TEAM_COLLECTION), constraint));
  return rows.map(cleanTeam).filter(({ isActive }) => isActive);
}

function requireTeamId(value: unknown): string {
  const teamId = normalizeText(value);
  if (!teamId) throw new Error('Team id is required.');
  return teamId;
}

function change(teamId: string, fields: object, adminUid: OptionalText): Promise<void> {
  return commitWrites((batch) =>
    batch.update(recordAt(`${TEAM_COLLECTION}/${teamId}`), { ...fields, ...stamp(adminUid) }),
  );
}

function stamp(adminUid: OptionalText) {
  return { updatedBy: textOrNull(adminUid), updatedAt: serverTimestamp() };
}

function audit(
  what: 'created' | 'updated' | 'deactivated',
  event: { actorUid: OptionalText; entityId: string; entityLabel?: string; summary: string },
) {
  queueAppAuditEvent({
    ...event,
    entityType: 'staff_team',
    actionType: `staff_team_${what}`,
    actionLabel: `Staff team ${what}`,
  });
}
