import { arrayUnion, serverTimestamp } from 'firebase/firestore';
import {
  buildConcernAnswerNotice,
  OPEN_CONCERN,
  tellOfConcernStatus,
  tellOfNewConcern,
} from '@/services/work/concerns/concernNotices';
import {
  resolveConcernOwnershipContext,
  type KnownOwnership,
} from '@/services/work/concerns/concernOwnership';
import {
  buildConcernResponse,
  isOpenForReplies,
  normalizeConcern,
  normalizeConcernDirection,
  normalizeConcernPriority,
  normalizeConcernStatus,
  type ClientConcern,
  type ConcernLike,
  type ConcernPriority,
  type ConcernResponseEntry,
  type ConcernStatus,
} from '@/services/work/concerns/concernRecord';
import { createAdminNotice } from '@/services/work/notices/createNotice';
import {
  prepareClientNotification,
  sendClientNotification,
  type ClientNoticeInput,
} from '@/services/work/notices/sendClientNotification';
import {
  type AttachmentDraft,
  normalizeCollaborationAttachments,
  type CollaborationAttachment,
  uploadCollaborationAttachments,
} from '@/session/files/attachments';
import { markIn, newRecord, REPEATABLE } from '@/session/marks';
import { recordAt } from '@/session/places';
import { getVisibleClientDirectory } from '@/session/serverFunctions';
import type { CompanyScope } from '@/session/types';
import { changeRecords, drawId } from '@/session/writes';
import { firstText, normalizeText, type OptionalText, textOrNull } from '@/values/text';

/** The message of a client who sends files without a text. */
export const FILES_ONLY = 'Attached file(s).';

interface NewConcern extends KnownOwnership {
  /** Drawn once for a form: then a second try stores only what is still missing. */
  concernId?: string;
  jobId?: OptionalText;
  taskId?: OptionalText;
  projectTitle?: OptionalText;
  jobTitle?: OptionalText;
  taskTitle?: OptionalText;
  message: string;
  /** Uploaded already. */
  attachments?: readonly CollaborationAttachment[];
}

export interface ClientConcernInput extends NewConcern {
  /** Who raises it. */
  clientUid?: OptionalText;
  concernType?: OptionalText;
  priority?: ConcernPriority;
}

export interface AdminConcernInput extends NewConcern {
  adminUid?: OptionalText;
  subject: string;
  priority?: ConcernPriority;
  /** True when absent. */
  requiresClientAction?: boolean;
  /** YYYY-MM-DD. */
  dueDate?: OptionalText;
}

export interface AdminConcernUpdate {
  concernId: string;
  /** The concern as the administrator's page showed it. */
  concern: ConcernLike;
  status: ConcernStatus;
  /** Replaces the latest response, even with an empty one. The client isn't sent the one that `concern` has already. */
  adminResponse?: OptionalText;
  attachments?: readonly CollaborationAttachment[];
  adminUid?: OptionalText;
}

export interface ClientConcernResponse {
  concernId: string;
  concern: ConcernLike;
  response: string;
  attachments?: readonly CollaborationAttachment[];
  clientUid?: OptionalText;
}

/** A client reports a problem. Returns the concern's id. Administrators follow all concerns, so no notice is sent. */
export async function createClientToAdminConcern(input: ClientConcernInput): Promise<string> {
  const concern = await describe(input, 'client');
  if (!concern.message) throw new Error('Concern message is required.');

  const concernId = input.concernId || drawId();
  await store(concernId, buildReport(concern, input));
  return concernId;
}

export function buildReport(concern: Awaited<ReturnType<typeof describe>>, input: ClientConcernInput) {
  const author = firstText(input.clientUid, concern.clientId);
  const concernType = normalizeText(input.concernType) || 'General Support';
  return {
    ...concern,
    createdByUid: author,
    createdByRole: 'client',
    concernDirection: 'client_to_admin',
    requiresClientAction: false,
    priority: input.priority || 'medium',
    concernType,
    subject: concernType,
    adminResponse: '',
    dueDate: null,
    responseHistory: [],
    updatedBy: author,
  };
}

/** Reports a problem for a signed-in member, with the files that he has picked. It may consist of files alone. */
export async function reportIssue(
  { uid, companyId }: CompanyScope,
  {
    files,
    message,
    ...issue
  }: Omit<ClientConcernInput, 'attachments'> & { files: readonly AttachmentDraft[] },
): Promise<string> {
  const attachments = await uploadCollaborationAttachments({
    uploaderUid: uid,
    scope: `concern-${companyId}`,
    files,
  });
  return createClientToAdminConcern({
    ...issue,
    clientId: uid,
    clientUid: uid,
    companyId: firstText(issue.companyId, companyId),
    message: firstText(message, FILES_ONLY),
    attachments,
  });
}

/** An administrator asks a client for something. Returns the concern's id. Also fails when the client can't be told. */
export async function createAdminToClientConcern(input: AdminConcernInput): Promise<string> {
  const concern = await describe(input, 'admin');
  const { message, attachments } = concern;
  const subject = normalizeText(input.subject);
  if (!subject) throw new Error('Concern subject is required.');
  if (!message) throw new Error('Concern message is required.');

  const author = normalizeText(input.adminUid);
  const concernId = input.concernId || drawId();
  const stored = await store(concernId, {
    ...concern,
    createdByUid: author,
    createdByRole: 'admin',
    concernDirection: 'admin_to_client',
    requiresClientAction: input.requiresClientAction !== false,
    priority: normalizeConcernPriority(input.priority),
    concernType: 'Client Action Required',
    subject,
    title: subject,
    adminResponse: message,
    dueDate: textOrNull(input.dueDate),
    responseHistory: [buildConcernResponse({ authorRole: 'admin', message, status: 'open', attachments })],
    updatedBy: author || 'admin',
  });
  const requiresClientAction = stored.requiresClientAction !== false;
  const notice = buildNotice(concernId, stored, {
    ...tellOfNewConcern({ ...stored, requiresClientAction }),
    metadata: {
      emailEventType: requiresClientAction ? 'admin_raised_client_action_issue' : 'concern_raised',
      concernDirection: 'admin_to_client',
      priority: stored.priority,
      requiresClientAction,
    },
  });
  // Under the concern's own id, so that he is told of it once.
  await sendClientNotification(notice, concernId);
  return concernId;
}

/**
 * Raises a concern to a member of whom only the id is known. His company is looked up each time: under his own id the
 * concern would reach no colleague, and no e-mail would be sent.
 */
export async function raiseConcernToMember(
  clientId: string,
  concern: Omit<AdminConcernInput, keyof KnownOwnership>,
): Promise<string> {
  const { clients } = await getVisibleClientDirectory(clientId);
  return createAdminToClientConcern({ ...concern, clientId, companyId: clients[0]?.companyId || clientId });
}

/** Sets a concern's status and replies to the client. His notice is stored together with that, so he is always told. */
export async function updateConcernAsAdmin(update: AdminConcernUpdate): Promise<void> {
  const concernId = normalizeText(update.concernId);
  if (!concernId) throw new Error('Concern id is required.');
  const concern = normalizeConcern(update.concern);
  const owner = await resolveConcernOwnershipContext(concern, 'admin');

  const status = normalizeConcernStatus(update.status);
  const text = normalizeText(update.adminResponse);
  const isNewText = text !== concern.adminResponse;
  const message = isNewText ? text : '';
  const attachments = normalizeCollaborationAttachments(update.attachments);
  const isResponse = message !== '' || attachments.length > 0;
  const entry = buildConcernResponse({ authorRole: 'admin', message, status, attachments });
  const notice =
    owner.clientId !== '' &&
    prepareClientNotification(
      buildNotice(
        concernId,
        { ...concern, ...owner },
        {
          ...tellOfConcernStatus(status, message),
          metadata: {
            emailEventType: status === 'resolved' ? 'concern_resolved' : 'concern_updated',
            concernDirection: normalizeConcernDirection(concern.concernDirection),
            status,
          },
        },
      ),
    );

  const record = recordAt(`client_concerns/${concernId}`);
  await changeRecords(async (transaction) => {
    transaction.update(record, {
      status,
      ...(isNewText && { adminResponse: text }),
      ...(isResponse && { responseHistory: arrayUnion(entry) }),
      updatedBy: normalizeText(update.adminUid) || 'admin',
      ...updateTimes(),
    });
    if (notice) notice.write(transaction);
    const mark = markIn(
      record,
      (stored) => stored.status === status && (!isResponse || holdsResponse(stored, entry)),
    );
    return { result: null, mark };
  });
  if (notice) notice.queueEmail();
}

/** Every member can read the company's concerns, but only the one to whom a concern was raised can reply. */
export function isOthersConcern(concern: ConcernLike, clientUid: OptionalText): boolean {
  const [author, owner] = [normalizeText(clientUid), normalizeText(concern.clientId)];
  return author !== '' && owner !== '' && author !== owner;
}

/** The client replies to his concern, unless it is resolved by now. Administrators are told if possible. */
export async function respondToConcernAsClient(reply: ClientConcernResponse): Promise<void> {
  const concernId = normalizeText(reply.concernId);
  const message = normalizeText(reply.response);
  if (!concernId) throw new Error('Concern id is required.');
  if (!message) throw new Error('Response message is required.');
  const concern = normalizeConcern(reply.concern);
  if (isOthersConcern(concern, reply.clientUid)) {
    throw new Error('This concern does not belong to the current client.');
  }

  const client = firstText(reply.clientUid, concern.clientId);
  const status = 'acknowledged';
  const attachments = normalizeCollaborationAttachments(reply.attachments);
  const entry = buildConcernResponse({ authorRole: 'client', message, status, attachments });
  const record = recordAt(`client_concerns/${concernId}`);
  await changeRecords(async (transaction) => {
    if (!isOpenForReplies((await transaction.get(record)).data())) {
      throw new Error('This concern takes no more replies.');
    }
    transaction.update(record, buildAnswer(entry, client));
    return { result: null, mark: markIn(record, (stored) => holdsResponse(stored, entry)) };
  });
  await createAdminNotice(buildConcernAnswerNotice(concernId, concern, client)).catch(() => {});
}

export function buildAnswer(entry: ConcernResponseEntry, client: string) {
  return {
    status: entry.status,
    clientResponse: entry.message,
    clientResponseAt: serverTimestamp(),
    responseHistory: arrayUnion(entry),
    updatedBy: client || 'client',
    ...updateTimes(),
  };
}

function holdsResponse(concern: ConcernLike, response: ConcernResponseEntry): boolean {
  return normalizeConcern(concern).responseHistory.some(
    ({ authorRole, createdAt }) => authorRole === response.authorRole && createdAt === response.createdAt,
  );
}

/** The fields of every new concern, whoever raises it. */
async function describe(input: NewConcern, author: 'admin' | 'client') {
  const owner = await resolveConcernOwnershipContext(input, author);
  if (!owner.clientId) throw new Error('Client identity is required.');
  return {
    ...owner,
    jobId: normalizeText(input.jobId),
    taskId: normalizeText(input.taskId),
    projectTitle: normalizeText(input.projectTitle),
    jobTitle: normalizeText(input.jobTitle),
    taskTitle: normalizeText(input.taskTitle),
    message: normalizeText(input.message),
    attachments: normalizeCollaborationAttachments(input.attachments),
  };
}

/**
 * Stores a concern and returns it. One that an earlier try has stored stays as it is, because somebody may have replied
 * since.
 */
function store(id: string, concern: ConcernLike): Promise<ClientConcern> {
  const record = recordAt(`client_concerns/${id}`);
  return changeRecords(async (transaction) => {
    const stored = await transaction.get(record);
    if (stored.exists()) return { result: normalizeConcern(stored.data()), mark: REPEATABLE };
    transaction.set(record, { ...concern, ...beginConcern() });
    return { result: normalizeConcern(concern), mark: newRecord(record) };
  });
}

export function beginConcern() {
  return { status: 'open', clientResponse: '', createdAt: serverTimestamp(), ...updateTimes() };
}

function updateTimes() {
  return { updatedAt: serverTimestamp(), lastUpdatedAt: serverTimestamp() };
}

/** The notice leads to the concern, and names the work that it is about. */
function buildNotice(
  concernId: string,
  about: Pick<ClientConcern, 'clientId' | 'companyId' | 'requestId' | 'projectId' | 'jobId' | 'taskId'>,
  { metadata, ...texts }: Pick<ClientNoticeInput, 'title' | 'body' | 'metadata'>,
): ClientNoticeInput {
  return {
    ...about,
    ...texts,
    concernId,
    ...OPEN_CONCERN,
    metadata: { ...metadata, emailCategory: 'concerns', emailVisibility: 'all_company_users' },
  };
}
