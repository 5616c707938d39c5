import { drawSheet } from '@/backend/demo/pdf';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { dayAt, type DemoSubject, type StoreFile } from '@/backend/demo/subject';
import type { Fields, Timestamp } from '@/backend/records';
import type { ExecutionHistoryType } from '@/services/work/activities/activityRecord';
import { toProjectStatusFields } from '@/services/work/closeoutStatus';
import {
  deriveOperationalJobStatus,
  deriveOperationalProjectStatus,
  type OperationalProjectStatus,
} from '@/services/work/statusDerivation';
import { normalizeTaskTimeInput } from '@/services/work/activities/activitySchedule';

const { superAdmin, fieldStaff, wasteStaff, founder } = DEMO_PEOPLE;

const AIR_MONITORING: DemoProject = {
  requestId: 'demo-request-air-monitoring',
  projectId: 'demo-project-air-monitoring',
  title: 'Air quality monitoring, Sapele mill',
  begun: -30,
};
const OWNER = { companyId: founder.uid, clientId: founder.uid };
const APPROVED = {
  executionStatus: 'approved_completed',
  completionApprovalStatus: 'approved',
  status: 'completed',
};

export interface DemoProject {
  requestId: string;
  projectId: string;
  title: string;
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
  staff?: (typeof fieldStaff | typeof wasteStaff)[];
  steps: Step[];
}

export interface WorkPhase {
  id: string;
  title: string;
  description: string;
  activities: Activity[];
}

/** Together they stand in every state that an activity can be in. */
const WORK_PHASES: WorkPhase[] = [
  {
    id: 'demo-phase-sampling',
    title: 'Field sampling',
    description: 'Measuring points, samplers and laboratory work.',
    activities: [
      {
        title: 'Choose the measuring points',
        notes: 'Walk the fence line with the site engineer. Mark six points and take their positions.',
        day: -24,
        staff: [fieldStaff],
        steps: [
          ['staff_started', -24, 'Staff started activity execution.'],
          ['staff_submission', -24, 'Six points marked, positions and photos are in the field book.'],
          ['admin_approval', -23, 'Good choice of the background point.'],
        ],
      },
      {
        title: 'Install the passive samplers',
        notes: 'Two tubes at each point, 2.5 m above the ground. Note the time of exposure on the label.',
        day: -20,
        time: '08:00',
        staff: [fieldStaff, wasteStaff],
        steps: [
          [
            'staff_submission',
            -20,
            'All twelve tubes hang. Point 4 moved by ten metres: there is a new fence.',
          ],
          ['admin_approval', -19, 'Activity completion approved by admin.'],
          ['correction_requested', -2, 'The exposure times of point 4 are missing. Please add them.'],
        ],
      },
      {
        title: 'Repair the access ladder at point 2',
        notes: 'Done by the mill. Confirm it before the samplers are collected.',
        day: -12,
        steps: [['admin_override', -10, 'The mill confirmed the repair by phone.']],
      },
      {
        title: 'Collect the samplers and send them to the laboratory',
        notes: 'Close each tube at its point. The chain of custody form goes with the cool box.',
        day: -6,
        time: '09:30',
        staff: [fieldStaff],
        steps: [
          ['staff_started', -6, 'Staff started activity execution.'],
          ['staff_submission', -5, 'The laboratory has the box, receipt 4471.'],
        ],
      },
      {
        title: 'Measure the dust at the fence line',
        notes: 'Seven days, one visit a day. Check the zero before and after.',
        day: -4,
        staff: [wasteStaff],
        steps: [
          ['staff_started', -4, 'Staff started activity execution.'],
          ['staff_progress_note', -1, 'Four of seven days are in. Two hours are missing after a power cut.'],
        ],
      },
      {
        title: 'Take noise readings for the annex',
        notes: 'Day and night values at the nearest homes.',
        day: -3,
        staff: [wasteStaff],
        steps: [
          ['staff_submission', -3, 'Day values are done.'],
          ['admin_revision_requested', -2, 'The night values are missing. Take them after 10 PM.'],
        ],
      },
    ],
  },
  {
    id: 'demo-phase-report',
    title: 'Report and return to the regulator',
    description: 'Evaluation, draft, final report and the form of the regulator.',
    activities: [
      {
        title: 'Book the meeting with the regulator',
        notes: 'Ask for a date in the week after the draft.',
        day: -2,
        steps: [],
      },
      {
        title: 'Evaluate the laboratory results',
        notes: 'Means for each point, compared with the national limits.',
        day: 0,
        time: '14:00',
        staff: [fieldStaff],
        steps: [],
      },
      {
        title: 'Write the draft report',
        notes: 'Maps of the results, a dust rose, conclusions on one page.',
        day: 6,
        staff: [fieldStaff],
        steps: [],
      },
      {
        title: 'Hand over the final report',
        notes: 'At the mill, with the site engineer.',
        day: 14,
        steps: [],
      },
    ],
  },
];

/** Files that staff sent along with their submissions, by activity. */
const EVIDENCE: Record<string, { name: string; title: string; text: string }> = {
  'demo-phase-sampling-1': {
    name: 'Measuring points.pdf',
    title: 'Measuring points, Sapele mill',
    text:
      'Points 1 to 3 stand along the south fence, 4 and 5 at the boiler house and the loading bay. Point 6, ' +
      'upwind at the staff gate, gives the background. All are 2.5 m above the ground and free of eaves.',
  },
  'demo-phase-sampling-4': {
    name: 'Chain of custody.pdf',
    title: 'Chain of custody, receipt 4471',
    text:
      'Twelve tubes and two blanks, closed at their points and cooled to 4 degrees on the way. Handed over at the ' +
      'laboratory in Warri with all seals unbroken.',
  },
};

/** The work phases and activities of a live project. */
export const work: DemoSubject = async (now, storeFile) => {
  const { status, records } = layOutMonitoring(now);
  const withEvidence = Object.keys(EVIDENCE).map(async (taskId) => {
    const path = `project_schedules/${taskId}`;
    return [path, await addEvidence(taskId, records[path]!, storeFile)] as const;
  });
  return {
    ...records,
    ...Object.fromEntries(await Promise.all(withEvidence)),
    ...storeState(AIR_MONITORING, status, dayAt(now, -1)),
  };
};

/** What a live project and its request say of the work. */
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

export function layOutMonitoring(now: Date) {
  return layOutWork(now, AIR_MONITORING, WORK_PHASES);
}

/** The activity with the file of its submission. An approval has released it to the client. */
async function addEvidence(taskId: string, activity: Fields, storeFile: StoreFile): Promise<Fields> {
  const { name, title, text } = EVIDENCE[taskId]!;
  const type = 'application/pdf';
  const sentAt = activity.staffCompletionSubmittedAt as Timestamp;
  const storagePath = `task-completion-evidence/${taskId}/${sentAt.toMillis()}-${name.replaceAll(' ', '_')}`;
  const url = await storeFile(
    storagePath,
    await drawSheet({ sender: 'Tavrel Environmental Services', title, parts: [['Field note', text]] }),
    type,
  );
  return {
    ...activity,
    reportSubmitted: true,
    staffCompletionReportUrl: url,
    staffCompletionReportName: name,
    staffCompletionReportType: type,
    staffCompletionReportStoragePath: storagePath,
    executionHistory: (activity.executionHistory as Fields[]).map((entry) =>
      entry.type === 'staff_submission' ? { ...entry, reportName: name, reportUrl: url } : entry,
    ),
    ...(activity.completionApprovalStatus === 'approved' && {
      staffCompletionEvidenceVisibility: 'client_visible',
      approvedTaskReportUrl: url,
      approvedTaskReportName: name,
      approvedTaskReportType: type,
      approvedTaskReportVisibility: 'client_visible',
      approvedTaskReportApprovedAt: activity.completedAt,
    }),
  };
}

/** The work phases and activities as records, and what they make of the project's status. */
export function layOutWork(now: Date, project: DemoProject, phases: WorkPhase[]) {
  const begun = { createdAt: dayAt(now, project.begun), updatedAt: dayAt(now, -1) };

  function activity(phase: WorkPhase, { title, notes, day, time = '10:00', staff = [], steps }: Activity) {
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
      manualStatusOverride: false,
      statusOverrideReason: '',
      ...Object.assign({}, ...history.map((step) => step.fields)),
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
