import { serverTimestamp } from 'firebase/firestore';
import type { Press } from '@/records/presses';
import { type ActivityGuard, isStillOpen } from '@/services/work/activities/activityGuards';
import { buildAdminNotice, tellStaff } from '@/services/work/activities/activityNotices';
import {
  buildExecutionHistoryEntry,
  type ScheduleTask,
  type TaskAssignmentMode,
} from '@/services/work/activities/activityRecord';
import {
  type AdminStep,
  queueActivityAudit,
  prepareActivityEmail,
  takeAdminStep,
} from '@/services/work/activities/activitySteps';
import { correctionContinued } from '@/services/work/activities/reviewFields';
import { readDistinctTexts } from '@/values/recordShape';
import { normalizeText, type OptionalText, textOrNull } from '@/values/text';

export interface TaskAssignment {
  taskId: string;
  /** Without staff and without a team the activity becomes unassigned. */
  staffIds?: readonly string[] | null;
  /** In the order of the ids. */
  staffNames?: readonly string[] | null;
  staffId?: OptionalText;
  staffName?: OptionalText;
  teamId?: OptionalText;
  teamName?: OptionalText;
  teamLeadId?: OptionalText;
  teamLeadName?: OptionalText;
  assignmentMode?: TaskAssignmentMode | null;
  /** The administrator. */
  assignedBy: OptionalText;
  /** Whether staff must hand in evidence; stays as it is when absent. */
  reportRequired?: boolean;
  guard?: ActivityGuard;
  press?: Press;
}

/** Assigns an activity to staff or a team, whatever its state as long as the guard allows it, and tells them. */
export async function assignStaffToTask(input: TaskAssignment): Promise<void> {
  const taskId = normalizeText(input.taskId);
  if (!taskId) throw new Error('taskId is required to assign staff.');
  const assignedBy = textOrNull(input.assignedBy);
  const assignment = readAssignment(input);
  const { assignedStaffIds: staffIds, assignedStaffName, assignedTeamId, assignedTeamName } = assignment;
  const isAssigned = staffIds.length > 0 || assignedTeamId !== null;
  const step = staffIds.length > 1 || assignedTeamId ? 'team_assignment' : 'staff_assignment';
  const assignee =
    assignedTeamName ?? (assignment.assignedStaffNames.join(', ') || assignedStaffName || 'assigned staff');

  // Assignments are internal, so their notices name the company but neither its user nor the request.
  const withoutClient = (task: ScheduleTask) => ({
    ...task,
    companyId: task.companyId ?? task.clientId,
    clientId: null,
    requestId: null,
  });
  const tell = (task: ScheduleTask) => `${task.title || 'An activity'} was assigned to ${assignee}.`;
  const notices = (task: ScheduleTask): Pick<AdminStep, 'toldAdmins' | 'toldStaff' | 'mailed'> => ({
    toldAdmins: buildAdminNotice(withoutClient(task), {
      actionType: 'task_assigned',
      title: 'Activity Assigned',
      message: tell(task),
    }),
    toldStaff: { staffIds, ...tellStaff(step, task) },
    mailed: prepareActivityEmail(withoutClient(task), {
      eventType: 'task_assigned',
      title: 'Activity Assigned',
      body: `Tavrel has chosen who will carry out ${task.title || 'an activity'}.`,
      payload: assignment,
      createdBy: assignedBy,
    }),
  });

  const task = await takeAdminStep(
    taskId,
    (stored) => ({
      fields: {
        ...assignment,
        ...(input.reportRequired !== undefined && { reportRequired: input.reportRequired }),
        assignedStaffName: staffIds.length > 0 ? (assignedStaffName ?? 'Assigned Staff') : null,
        executionStatus: isAssigned ? 'assigned' : 'scheduled',
        completionApprovalStatus: null,
        assignedAt: isAssigned ? serverTimestamp() : null,
        assignedBy,
        ...correctionContinued(stored),
      },
      entry: buildExecutionHistoryEntry(
        step,
        'admin',
        assignedBy,
        isAssigned ? `Activity assigned to ${assignee}.` : 'Activity assignment cleared.',
      ),
      ...(isAssigned && notices(stored)),
    }),
    input,
  );
  if (!isAssigned) return;
  queueActivityAudit(task, { actionType: 'activity_assigned', actorUid: assignedBy, summary: tell(task) });
}

/** Whether staff must hand in evidence. The assignment and its progress stay as they are. */
export async function setReportRequired(taskId: string, reportRequired: boolean): Promise<void> {
  await takeAdminStep(taskId, () => ({ fields: { reportRequired } }), { guard: isStillOpen });
}

function readAssignment(input: TaskAssignment) {
  const givenIds = (input.staffIds ?? [input.staffId]).map(normalizeText);
  const givenNames = (input.staffNames ?? [input.staffName]).map(normalizeText);
  const staffIds = readDistinctTexts(givenIds);
  const staffNames = readDistinctTexts(givenNames);
  const teamId = textOrNull(input.teamId);

  const givenLead = normalizeText(input.teamLeadId);
  const lead = staffIds.includes(givenLead) ? givenLead : (staffIds[0] ?? null);
  // Names match ids by position only in the lists as given: two people with the same name leave one name.
  const leadName = textOrNull(input.teamLeadName) ?? textOrNull(givenNames[givenIds.indexOf(lead ?? '')]);
  return {
    assignedStaffId: staffIds[0] ?? null,
    assignedStaffName: staffNames[0] ?? textOrNull(input.staffName),
    assignedStaffIds: staffIds,
    assignedStaffNames: staffNames,
    assignedTeamId: teamId,
    assignedTeamName: textOrNull(input.teamName),
    teamLeadId: teamId && lead,
    teamLeadName: teamId && leadName,
    assignmentMode: input.assignmentMode ?? readMode(staffIds.length, teamId),
  };
}

function readMode(staffCount: number, teamId: string | null): TaskAssignmentMode | null {
  if (teamId) return 'team';
  if (staffCount > 1) return 'multi_staff';
  return staffCount === 1 ? 'individual' : null;
}
