import { BILLS } from '@/backend/demo/billing';
import { CONCERN_STORIES, type ConcernStory, timeOf } from '@/backend/demo/concerns';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { PALM_OIL_STORIES, type Quote, STEEL_STORIES, type Story } from '@/backend/demo/requestStories';
import { dayAt, type DemoSubject } from '@/backend/demo/subject';
import { layOutMonitoring } from '@/backend/demo/work';
import type { Fields, Timestamp } from '@/backend/records';
import {
  buildAdminNotice,
  buildStaffNotice,
  isToldToStaff,
  tellAdminsOfSubmission,
  tellStaff,
} from '@/services/work/activities/activityNotices';
import { normalizeScheduleTask } from '@/services/work/activities/activityRecord';
import {
  buildConcernAnswerNotice,
  OPEN_CONCERN,
  tellOfConcernStatus,
  tellOfNewConcern,
} from '@/services/work/concerns/concernNotices';
import type {
  AdminNotice,
  ClientNoticeAction,
  ClientNotificationType,
  StaffNotice,
} from '@/services/work/notices/noticeRecords';
import { stripUndefined } from '@/session/stripUndefined';

const { founder, restrictedMember, otherFounder } = DEMO_PEOPLE;

const COMPANIES = [
  { owner: founder, stories: PALM_OIL_STORIES },
  { owner: otherFounder, stories: STEEL_STORIES },
];

/** Older notices have been deleted, and what came in the last week waits to be opened. */
const KEPT_DAYS = 60;
const UNREAD_DAYS = 8;

/** What the other demo records have led to in the inboxes of clients, administrators and staff. */
export const notices: DemoSubject = (now) => {
  const at = (day: number, time: string) => dayAt(now, day, time);
  const ofRequests = COMPANIES.flatMap(({ owner, stories }) =>
    stories.flatMap((story) => {
      const clientId = story.isByMember ? restrictedMember.uid : owner.uid;
      return tellOfRequest({
        story,
        at,
        ids: { clientId, companyId: owner.uid, requestId: `demo-request-${story.id}` },
        projectId: `demo-project-${story.id}`,
      });
    }),
  );
  const ofWork = Object.entries(layOutMonitoring(now).records)
    .filter(([path]) => path.startsWith('project_schedules/'))
    .flatMap(([path, activity]) => tellOfActivity(path.split('/')[1]!, activity));

  const [oldest, firstUnread] = [KEPT_DAYS, UNREAD_DAYS].map((days) => at(-days, '00:00').toMillis());
  return Object.fromEntries(
    [...ofRequests, ...ofWork, ...CONCERN_STORIES.flatMap((story) => tellOfConcern(story, now))]
      .filter(({ time }) => time.toMillis() >= oldest!)
      .map(({ path, time, notice }) => {
        const read = time.toMillis() < firstUnread!;
        return [path, { ...notice, read, isRead: read, createdAt: time, updatedAt: time }];
      }),
  );
};

interface Told {
  path: string;
  time: Timestamp;
  notice: Fields;
}

interface ClientNotice {
  clientId: string;
  companyId: string;
  type: ClientNotificationType;
  actionType: ClientNoticeAction;
  actionLabel: string;
  title: string;
  body: string;
  requestId?: string;
  projectId?: string;
  jobId?: string;
  taskId?: string;
  concernId?: string;
  outputId?: string;
  route?: string;
}

function toClient(id: string, time: Timestamp, notice: ClientNotice): Told {
  const path = `client_notifications/demo-notice-${id}`;
  return { path, time, notice: { ...notice, message: notice.body, metadata: {} } };
}

function toAdmins(id: string, time: Timestamp, notice: AdminNotice): Told {
  return { path: `admin_notifications/demo-notice-${id}`, time, notice: { ...notice } };
}

function toStaff(id: string, time: Timestamp, notice: StaffNotice): Told {
  return { path: `staff_notifications/demo-notice-${id}`, time, notice: { ...notice } };
}

interface Telling {
  story: Story;
  at: (day: number, time: string) => Timestamp;
  ids: { clientId: string; companyId: string; requestId: string };
  projectId: string;
}

function tellOfRequest(telling: Telling): Told[] {
  const { status, quotes = [] } = telling.story;
  const isProject = status === 'converted_to_project' || status === 'completed';
  return [
    ...quotes.flatMap((quote, index) => tellOfQuote(telling, quote, index)),
    ...(isProject ? [...tellOfProject(telling), ...tellOfBills(telling)] : []),
  ];
}

const QUOTE_ANSWERS = {
  approved: { title: 'Quotation Approved by Client', did: 'approved the quotation for' },
  declined: { title: 'Quotation Declined by Client', did: 'declined the quotation for' },
  revision_requested: { title: 'Quotation Revision Requested', did: 'requested quotation revision for' },
} as const;

function tellOfQuote({ story, at, ids }: Telling, quote: Quote, index: number): Told[] {
  const { id, title, proposedBecause } = story;
  const { amount, answer, said } = quote;
  const sent = toClient(`${id}-quotation-${index}`, at(quote.day, '11:30'), {
    ...ids,
    type: 'quotation',
    actionType: 'open_quotation',
    actionLabel: 'Review Quote',
    title: `${proposedBecause ? 'Proposal & Quotation' : 'Quotation'} ${index === 0 ? 'Sent' : 'Updated'}`,
    body: proposedBecause
      ? `Tavrel has prepared a proposal with scope, commercial terms, and timeline for your review: ${title}.`
      : `Your quotation for ${title} has been sent. Amount: NGN ${amount.toLocaleString('en-US')}.`,
    route: `/(client)/quotation-review/${ids.requestId}`,
  });
  if (!answer) return [sent];
  const reason = answer === 'approved' ? '' : ` Reason: ${said}`;
  const answered = toAdmins(`${id}-answer-${index}`, at(Math.min(quote.day + 2, -1), '16:05'), {
    ...ids,
    type: 'request',
    actionType: `quotation_${answer}_by_client`,
    title: QUOTE_ANSWERS[answer].title,
    message: `Client ${QUOTE_ANSWERS[answer].did} "${title}".${reason}`,
    route: `/(admin)/requests/${ids.requestId}`,
  });
  return [sent, answered];
}

function tellOfProject({ story, at, ids, projectId }: Telling): Told[] {
  const { id, title, quotes, finished } = story;
  const live = toClient(`${id}-live`, at((quotes?.at(-1)?.day ?? story.day) + 4, '11:30'), {
    ...ids,
    projectId,
    type: 'project',
    actionType: 'open_projects',
    actionLabel: 'Open Projects',
    title: 'Project Update',
    body: `${title} is now live in your project tracker.`,
  });
  if (finished === undefined) return [live];
  const done = toClient(`${id}-done`, at(finished, '16:20'), {
    ...ids,
    projectId,
    type: 'output_released',
    actionType: 'open_output',
    actionLabel: 'Open File',
    title: 'A report/file is ready',
    body: `${title} has a completed file ready to review.`,
    outputId: `project-output-${projectId}`,
  });
  return [live, done];
}

const BILLING_TEXTS = {
  ask: ['Action Needed: Submit PO', 'Tavrel has requested your company’s Purchase Order for this project.'],
  confirm: ['Purchase Order Confirmed', 'Tavrel has confirmed the Purchase Order for this project.'],
  invoice: ['Invoice Ready', 'Your invoice is ready for review.'],
  pay: ['Payment Confirmed', 'Payment has been recorded for this project.'],
} as const;

function tellOfBills({ story, at, ids, projectId }: Telling): Told[] {
  return (BILLS[story.id] ?? []).flatMap(([day, what]) => {
    const id = `${story.id}-${what}`;
    if (what === 'order') {
      const author = Object.values(DEMO_PEOPLE).find(({ uid }) => uid === ids.clientId)!;
      return toAdmins(id, at(day, '14:30'), {
        clientId: ids.clientId,
        companyId: ids.companyId,
        projectId,
        type: 'billing',
        actionType: 'po_submitted_by_client',
        title: 'Purchase Order Submitted',
        message: `${author.fullName} submitted a Purchase Order for project ${projectId}.`,
        route: `/(admin)/projects/${projectId}`,
      });
    }
    if (!(what in BILLING_TEXTS)) return [];
    const [title, body] = BILLING_TEXTS[what as keyof typeof BILLING_TEXTS];
    return toClient(id, at(day, '14:30'), {
      ...ids,
      projectId,
      type: 'project',
      actionType: 'open_projects',
      actionLabel: 'Open Project',
      title,
      body,
    });
  });
}

function tellOfActivity(taskId: string, activity: Fields): Told[] {
  const task = normalizeScheduleTask({ ...activity, id: taskId });
  const history = activity.executionHistory as { type: string; createdAt: Timestamp }[];
  return history.flatMap(({ type, createdAt }) => {
    if (type === 'staff_submission') {
      const notice = buildAdminNotice(task, tellAdminsOfSubmission(task, false));
      return toAdmins(`${taskId}-${type}`, createdAt, notice);
    }
    if (!isToldToStaff(type)) return [];
    return task.assignedStaffIds.map((staffId) =>
      toStaff(
        `${taskId}-${type}-${staffId}`,
        createdAt,
        buildStaffNotice(task, staffId, tellStaff(type, task)),
      ),
    );
  });
}

/** Each side hears what the other one says. A client's first report needs no notice: administrators follow all concerns. */
function tellOfConcern({ id, place, subject, isInformation, said }: ConcernStory, now: Date): Told[] {
  const concernId = `demo-concern-${id}`;
  const { clientId, companyId, requestId, projectId, jobId, taskId } = place;
  return said.flatMap((entry, index) => {
    const noticeId = `concern-${id}-${index}`;
    const time = timeOf(entry, index, now);
    if (entry.by === 'client') {
      const concern = { title: subject, projectId: projectId ?? '' };
      const notice = buildConcernAnswerNotice(concernId, concern, clientId);
      return index === 0 ? [] : toAdmins(noticeId, time, notice);
    }
    const told =
      index === 0
        ? tellOfNewConcern({ subject, message: entry.text, requiresClientAction: !isInformation })
        : tellOfConcernStatus(entry.status, entry.text);
    const links = { clientId, companyId, requestId, projectId, jobId, taskId, concernId };
    return toClient(noticeId, time, { ...stripUndefined(links), ...OPEN_CONCERN, ...told });
  });
}
