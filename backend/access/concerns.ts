import { adminMay } from '@/backend/access/administrators';
import {
  asksForOwn,
  changesOnly,
  findClient,
  isActiveClient,
  isOwnWork,
  isSelf,
  onlyAdds,
  readsOwn,
} from '@/backend/access/callers';
import type { RecordRuleTable, RuleContext } from '@/backend/access/rules';
import type { Fields } from '@/backend/records';
import { isOpenForReplies } from '@/services/work/concerns/concernRecord';

/** What a client says of a concern, and the work that it is about. */
const REPORT = [
  'companyId',
  'requestId',
  'projectId',
  'jobId',
  'taskId',
  'projectTitle',
  'jobTitle',
  'taskTitle',
  'concernType',
  'subject',
  'message',
  'priority',
  'attachments',
  'createdAt',
  'updatedAt',
  'lastUpdatedAt',
];

const ANSWER = [
  'status',
  'clientResponse',
  'clientResponseAt',
  'responseHistory',
  'updatedAt',
  'lastUpdatedAt',
  'updatedBy',
];

export const CONCERN_RULES: RecordRuleTable = {
  'client_concerns/{id}': {
    get: (context, concern) => adminMay.concerns.get(context) || readsOwn(context, concern),
    list: (context, query) => adminMay.concerns.list(context) || asksForOwn(context, query),
    create: (context, next) => adminMay.concerns.create(context) || reportsProblem(context, next),
    update: (context, next, previous) =>
      adminMay.concerns.update(context) || answersConcern(context, next, previous),
  },
};

function reportsProblem(context: RuleContext, next: Fields): boolean {
  const client = findClient(context);
  const start: Fields = {
    clientId: client?.id,
    createdByUid: client?.id,
    createdByRole: 'client',
    updatedBy: client?.id,
    concernDirection: 'client_to_admin',
    requiresClientAction: false,
    status: 'open',
    adminResponse: '',
    clientResponse: '',
    responseHistory: [],
    dueDate: null,
  };
  return isActiveClient(context) && changesOnly(next, start, REPORT) && isOwnWork(context, next);
}

/** Only an administrator resolves a concern or opens it again, and nobody takes back what was said. */
function answersConcern(context: RuleContext, next: Fields, previous: Fields): boolean {
  return (
    isActiveClient(context) &&
    isSelf(context, previous.clientId) &&
    isOpenForReplies(previous) &&
    next.status === 'acknowledged' &&
    (isSelf(context, next.updatedBy) || next.updatedBy === previous.updatedBy) &&
    changesOnly(next, previous, ANSWER) &&
    onlyAdds(next.responseHistory, previous.responseHistory, ({ authorRole }) => authorRole === 'client')
  );
}
