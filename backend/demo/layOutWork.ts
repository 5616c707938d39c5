import { DEMO_PEOPLE } from '@/backend/demo/people';
import type { DemoRequest } from '@/backend/demo/requests';
import { dayAt } from '@/backend/demo/subject';
import type { Fields, Timestamp } from '@/backend/records';
import { findWorkstreamCategory } from '@/services/commercial/requests/requestTypes';
import type { ExecutionHistoryType } from '@/services/work/activities/activityRecord';
import { normalizeTaskTimeInput } from '@/services/work/activities/activitySchedule';
import { toProjectStatusFields } from '@/services/work/projectStatusFields';
import {
  deriveOperationalJobStatus,
  deriveOperationalProjectStatus,
  type OperationalProjectStatus,
} from '@/services/work/statusDerivation';

// Turns a short plan of work phases and activities into the records that the app would have stored by now.

const { superAdmin, founder } = DEMO_PEOPLE;

const OWNER = { companyId: founder.uid, clientId: founder.uid };
const APPROVED = {
  executionStatus: 'approved_completed',
  completionApprovalStatus: 'approved',
  status: 'completed',
};

/** A project as its work needs it. */
export interface DemoProject {
  requestId: string;
  projectId: string;
  title: string;
  /** The workstream of its activities. */
  category: string | undefined;
  /** Days from today. */
  begun: number;
  /** The company that makes palm oil unless given. */
  owner?: { companyId: string; clientId: string };
}

interface StepFields {
  fields?: Fields;
  times?: string[];
  actors?: string[];
  texts?: string[];
}

const ASSIGNED = { fields: { executionStatus: 'assigned' }, times: ['assignedAt'], actors: ['assignedBy'] };

/** What each step of an activity's life leaves on its record: fixed fields, and where its time, actor and text stand. */
const STEPS = {
  staff_assignment: ASSIGNED,
  team_assignment: ASSIGNED,
  staff_started: {
    fields: { executionStatus: 'in_progress', status: 'in_progress' },
    times: ['startedAt'],
    actors: ['startedBy'],
  },
  staff_progress_note: { texts: ['latestUpdate'] },
  staff_submission: {
    fields: {
      executionStatus: 'submitted_for_review',
      completionApprovalStatus: 'pending',
      status: 'in_progress',
      staffCompletionEvidenceVisibility: 'internal_only',
      latestUpdate: 'Staff submitted this activity for admin completion review.',
    },
    times: ['staffCompletionSubmittedAt'],
    actors: ['staffCompletionSubmittedBy'],
    texts: ['staffCompletionNotes'],
  },
  admin_approval: {
    fields: { ...APPROVED, completionSource: 'staff_submission' },
    times: ['completedAt', 'adminCompletionReviewedAt'],
    actors: ['adminCompletionReviewedBy'],
    texts: ['adminCompletionReviewNotes', 'latestUpdate'],
  },
  admin_override: {
    fields: { ...APPROVED, completionSource: 'admin_override', manualStatusOverride: true },
    times: ['completedAt', 'adminCompletionReviewedAt'],
    actors: ['adminCompletionReviewedBy'],
    texts: ['statusOverrideReason', 'adminCompletionReviewNotes', 'latestUpdate'],
  },
  admin_revision_requested: {
    fields: {
      executionStatus: 'revision_requested',
      completionApprovalStatus: 'rejected',
      status: 'in_progress',
    },
    times: ['revisionRequestedAt', 'adminCompletionReviewedAt'],
    actors: ['adminCompletionReviewedBy'],
    texts: ['adminCompletionReviewNotes', 'latestUpdate'],
  },
  correction_requested: {
    fields: {
      executionStatus: 'correction_requested',
      completionApprovalStatus: 'rejected',
      status: 'in_progress',
      completedAt: null,
      completionSource: null,
      correctionStatus: 'open',
      changeOrderStatus: 'open',
    },
    times: ['correctionRequestedAt'],
    actors: ['correctionRequestedBy'],
    texts: ['correctionReason', 'latestUpdate'],
  },
} satisfies Partial<Record<ExecutionHistoryType, StepFields>>;

/** What happened, how many days from today, and what was said. */
type Step = [type: keyof typeof STEPS, day: number, text: string];

/** Handed in on a day, and approved on the next. */
export function approvedOn(day: number, result: string): Step[] {
  return [
    ['staff_submission', day, result],
    ['admin_approval', day + 1, 'Activity completion approved by admin.'],
  ];
}

interface Activity {
  title: string;
  notes: string;
  /** Days from today. */
  day: number;
  time?: string;
  /** An administrator has fixed it as scheduled: it doesn't turn current on its day. */
  isPinned?: boolean;
  staff?: (typeof DEMO_PEOPLE)['fieldStaff' | 'wasteStaff'][];
  steps: Step[];
}

export interface WorkPhase {
  id: string;
  title: string;
  description: string;
  activities: Activity[];
}

/** The project that came of a request. */
export function toDemoProject(request: DemoRequest): DemoProject {
  const { requestId, projectId, title, begun, companyId, author } = request;
  const category = findWorkstreamCategory(request.offered.type)?.title;
  return { requestId, projectId, title, category, begun, owner: { companyId, clientId: author.uid } };
}

/** What a live project and its request store about the state of the work. */
export function storeState(
  { requestId, projectId }: DemoProject,
  status: OperationalProjectStatus,
  updatedAt: Timestamp,
): Record<string, Fields> {
  return {
    [`project_requests/${requestId}`]: { linkedProjectStatus: status, updatedAt },
    [`projects/${projectId}`]: {
      ...toProjectStatusFields(status),
      finalOutputRequired: true,
      finalOutputUploaded: false,
      updatedAt,
    },
  };
}

/** The work phases and activities as records, and what they make of the project's status. */
export function layOutWork(now: Date, project: DemoProject, phases: WorkPhase[]) {
  const begun = { createdAt: dayAt(now, project.begun), updatedAt: dayAt(now, -1) };

  function activity(
    phase: WorkPhase,
    { title, notes, day, time = '10:00', isPinned = false, staff = [], steps }: Activity,
  ) {
    const names = staff.map((member) => member.fullName);
    const assign = staff.length > 1 ? 'team_assignment' : 'staff_assignment';
    const assignment: Step[] =
      staff.length > 0 ? [[assign, day - 5, `Activity assigned to ${names.join(', ')}.`]] : [];
    const history = [...assignment, ...steps].map(([type, stepDay, text], index) => {
      const isByStaff = type.startsWith('staff_') && type !== 'staff_assignment';
      const at = dayAt(now, Math.min(stepDay, -1), `${10 + index}:15`);
      const entry = {
        id: `${type}-${at.toMillis()}-demo`,
        type,
        actorRole: isByStaff ? 'staff' : 'admin',
        actorId: isByStaff ? staff[0]!.uid : superAdmin.uid,
        notes: text,
        reportName: null,
        reportUrl: null,
        createdAt: at,
      };
      const { fields = {}, times = [], actors = [], texts = [] }: StepFields = STEPS[type];
      const fill = (keys: string[], value: unknown) => Object.fromEntries(keys.map((key) => [key, value]));
      return {
        entry,
        fields: { ...fields, ...fill(times, at), ...fill(actors, entry.actorId), ...fill(texts, text) },
      };
    });
    return {
      ...(project.owner ?? OWNER),
      requestId: project.requestId,
      projectId: project.projectId,
      jobId: phase.id,
      projectTitle: project.title,
      jobTitle: phase.title,
      category: project.category ?? null,
      title,
      notes,
      scheduledDate: dayAt(now, day, time),
      scheduledFor: dayAt(now, day, time),
      scheduledTime: normalizeTaskTimeInput(time),
      status: day < 0 ? 'overdue' : 'scheduled',
      executionStatus: 'scheduled',
      assignedStaffId: staff[0]?.uid ?? null,
      assignedStaffName: names[0] ?? null,
      assignedStaffIds: staff.map((member) => member.uid),
      assignedStaffNames: names,
      assignmentMode: [null, 'individual', 'multi_staff'][staff.length],
      reportRequired: false,
      reportSubmitted: false,
      completionApprovalStatus: null,
      completionSource: null,
      completedAt: null,
      manualStatusOverride: isPinned,
      statusOverrideReason: '',
      ...(Object.assign({}, ...history.map((step) => step.fields)) as Fields),
      executionHistory: history.map((step) => step.entry),
      ...begun,
    } satisfies Fields;
  }

  const tasks = phases.flatMap((phase) =>
    phase.activities.map((row, index) => ({ id: `${phase.id}-${index + 1}`, ...activity(phase, row) })),
  );
  const jobs = phases.map(({ id, title, description }, index) => ({
    id,
    projectId: project.projectId,
    title,
    description,
    status: deriveOperationalJobStatus(
      tasks.filter((task) => task.jobId === id),
      now,
    ),
    sortOrder: index + 1,
    ...begun,
  }));
  return {
    status: deriveOperationalProjectStatus({ project: {}, jobs, tasks }, now),
    records: Object.fromEntries([
      ...jobs.map(({ id, ...job }) => [`projects/${project.projectId}/jobs/${id}`, job]),
      ...tasks.map(({ id, ...task }) => [`project_schedules/${id}`, task]),
    ]) as Record<string, Fields>,
  };
}
