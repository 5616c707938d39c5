import { layOutMonitoring } from '@/backend/demo/airMonitoring';
import { BILLS } from '@/backend/demo/billing';
import { CONCERN_STORIES, type ConcernStory, timeOf } from '@/backend/demo/concerns';
import { answeredAt, type DemoRequest, isProject, listRequests } from '@/backend/demo/requests';
import type { Quote } from '@/backend/demo/requestStories';
import { dayAt, type DemoSubject } from '@/backend/demo/subject';
import type { Fields } from '@/backend/records';
import { stripUndefined } from '@/records/stripUndefined';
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
  tellOfConcernUpdate,
  tellOfNewConcern,
} from '@/services/work/concerns/concernNotices';
import { BILLING_TEXTS, type BillingEvent } from '@/services/work/notices/billingTexts';
import type {
  AdminNotice,
  ClientNoticeAction,
  ClientNotificationType,
  StaffNotice,
} from '@/services/work/notices/noticeRecords';

/** Older notices have been deleted, and those of the last week are still unread. */
const KEPT_DAYS = 60;
const UNREAD_DAYS = 8;

/** What the other demo records have led to in the inboxes of clients, administrators and staff. */
export const notices: DemoSubject = (now, storeFile) => {
  const ofRequests = listRequests(now, storeFile).flatMap((request) => [
    ...(request.quotes ?? []).flatMap((quote, index) => tellOfQuote(request, quote, index)),
    ...(isProject(request) ? [...tellOfProject(request), ...tellOfBills(request)] : []),
  ]);
  const ofWork = Object.entries(layOutMonitoring(now).records)
    .filter(([path]) => path.startsWith('project_schedules/'))
    .flatMap(([path, activity]) => tellOfActivity(path.split('/')[1]!, activity));

  const [oldest, firstUnread] = [KEPT_DAYS, UNREAD_DAYS].map((days) => dayAt(now, -days, '00:00').toMillis());
  return Object.fromEntries(
    [...ofRequests, ...ofWork, ...CONCERN_STORIES.flatMap((story) => tellOfConcern(story, now))]
      .filter(({ time }) => time.getTime() >= oldest!)
      .map(({ path, time, notice }) => {
        const read = time.getTime() < firstUnread!;
        return [path, { ...notice, read, isRead: read, createdAt: time, updatedAt: time }];
      }),
  );
};

interface Told {
  path: string;
  time: Date;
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

function toClient(id: string, time: Date, notice: ClientNotice): Told {
  const path = `client_notifications/demo-notice-${id}`;
  return { path, time, notice: { ...notice, message: notice.body, metadata: {} } };
}

function toAdmins(id: string, time: Date, notice: AdminNotice): Told {
  return { path: `admin_notifications/demo-notice-${id}`, time, notice: { ...notice } };
}

function toStaff(id: string, time: Date, notice: StaffNotice): Told {
  return { path: `staff_notifications/demo-notice-${id}`, time, notice: { ...notice } };
}

/** Whom a notice about a request is for. */
function ownerOf({ author, companyId }: DemoRequest) {
  return { clientId: author.uid, companyId };
}

const QUOTE_ANSWERS = {
  approved: { title: 'Quotation Approved by Client', did: 'approved the quotation for' },
  declined: { title: 'Quotation Declined by Client', did: 'declined the quotation for' },
  revision_requested: { title: 'Quotation Revision Requested', did: 'requested quotation revision for' },
} as const;

function tellOfQuote(request: DemoRequest, quote: Quote, index: number): Told[] {
  const { id, requestId, title, proposedBecause, at } = request;
  const { amount, answer, said } = quote;
  const ids = { ...ownerOf(request), requestId };
  const sent = toClient(`${id}-quotation-${index}`, at(quote.day, '11:30'), {
    ...ids,
    type: 'quotation',
    actionType: 'open_quotation',
    actionLabel: 'Review Quote',
    title: `${proposedBecause ? 'Proposal & Quotation' : 'Quotation'} ${index === 0 ? 'Sent' : 'Updated'}`,
    body: proposedBecause
      ? `Tavrel has prepared a proposal with scope, commercial terms, and timeline for your review: ${title}.`
      : `Your quotation for ${title} has been sent. Amount: NGN ${amount.toLocaleString('en-US')}.`,
    route: `/(client)/quotation-review/${requestId}`,
  });
  if (!answer) return [sent];
  const reason = answer === 'approved' ? '' : ` Reason: ${said}`;
  const answered = toAdmins(`${id}-answer-${index}`, answeredAt(request, quote), {
    ...ids,
    type: 'request',
    actionType: `quotation_${answer}_by_client`,
    title: QUOTE_ANSWERS[answer].title,
    message: `Client ${QUOTE_ANSWERS[answer].did} "${title}".${reason}`,
    route: `/(admin)/requests/${requestId}`,
  });
  return [sent, answered];
}

function tellOfProject(request: DemoRequest): Told[] {
  const { id, requestId, projectId, title, begun, finished, at } = request;
  const ids = { ...ownerOf(request), requestId, projectId };
  const live = toClient(`${id}-live`, at(begun, '11:30'), {
    ...ids,
    type: 'project',
    actionType: 'open_projects',
    actionLabel: 'Open Projects',
    title: 'Project Update',
    body: `${title} is now live in your project tracker.`,
  });
  if (finished === undefined) return [live];
  const done = toClient(`${id}-done`, at(finished, '16:20'), {
    ...ids,
    type: 'output_released',
    actionType: 'open_output',
    actionLabel: 'Open File',
    title: 'A report/file is ready',
    body: `${title} has a completed file ready to review.`,
    outputId: `project-output-${projectId}`,
  });
  return [live, done];
}

const BILLING_EVENTS: Record<string, BillingEvent> = {
  ask: 'purchase_order_requested',
  confirm: 'purchase_order_confirmed',
  reject: 'purchase_order_rejected',
  invoice: 'invoice_ready',
  pay: 'payment_confirmed',
};

function tellOfBills(request: DemoRequest): Told[] {
  const { requestId, projectId, author, title: project, at } = request;
  return (BILLS[request.id] ?? []).flatMap(([day, what]) => {
    const id = `${request.id}-${what}`;
    const ids = { ...ownerOf(request), projectId };
    if (what === 'order') {
      return toAdmins(id, at(day, '14:30'), {
        ...ids,
        type: 'billing',
        actionType: 'po_submitted_by_client',
        title: 'Purchase Order Submitted',
        message: `${author.fullName} submitted a Purchase Order for ${project}.`,
        route: `/(admin)/projects/${projectId}`,
      });
    }
    const event = BILLING_EVENTS[what];
    if (!event) return [];
    const { title, body } = BILLING_TEXTS[event];
    return toClient(id, at(day, '14:30'), {
      ...ids,
      requestId,
      type: 'project',
      actionType: 'open_projects',
      actionLabel: 'Open Project',
      title,
      body: body(project),
    });
  });
}

function tellOfActivity(taskId: string, activity: Fields): Told[] {
  const task = normalizeScheduleTask({ ...activity, id: taskId });
  return task.executionHistory.flatMap(({ type, createdAt }) => {
    const time = createdAt!;
    if (type === 'staff_submission') {
      const notice = buildAdminNotice(task, tellAdminsOfSubmission(task, false));
      return toAdmins(`${taskId}-${type}`, time, notice);
    }
    if (!isToldToStaff(type)) return [];
    return task.assignedStaffIds.map((staffId) =>
      toStaff(`${taskId}-${type}-${staffId}`, time, buildStaffNotice(task, staffId, tellStaff(type, task))),
    );
  });
}

/** Each side hears what the other one says. A client's first report needs no notice: administrators follow all concerns. */
function tellOfConcern({ id, place, subject, isInformation, said }: ConcernStory, now: Date): Told[] {
  const concernId = `demo-concern-${id}`;
  const { clientId, companyId, requestId, projectId, jobId, taskId } = place;
  return said.flatMap((entry, index) => {
    const noticeId = `concern-${id}-${index}`;
    const time = timeOf(entry, index, now).toDate();
    if (entry.by === 'client') {
      const concern = { title: subject, projectId: projectId ?? '' };
      const notice = buildConcernAnswerNotice(concernId, concern, clientId);
      return index === 0 ? [] : toAdmins(noticeId, time, notice);
    }
    const told =
      index === 0
        ? tellOfNewConcern({ subject, message: entry.text, requiresClientAction: !isInformation })
        : tellOfConcernUpdate(subject, entry.status, entry.text);
    const links = { clientId, companyId, requestId, projectId, jobId, taskId, concernId };
    return toClient(noticeId, time, { ...stripUndefined(links), ...OPEN_CONCERN, ...told });
  });
}
