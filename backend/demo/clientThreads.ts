import { type Said, THREAD_STORIES, type ThreadStory } from '@/backend/demo/clientThreadStories';
import { storeAttachment } from '@/backend/demo/pdf';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { drawSiteSketch } from '@/backend/demo/sketch';
import { dayAt, type DemoSubject, type StoreFile, toStoragePath } from '@/backend/demo/subject';
import type { Fields } from '@/backend/records';
import { normalizeCollaborationAttachments } from '@/records/files/attachmentRecords';
import { CLIENT_THREADS, toPreview } from '@/services/work/messages/clientThreadRecord';

const ADMIN = DEMO_PEOPLE.superAdmin.uid;

/** Threads between the companies and the administrators, each with the notice of its last message. */
export const clientThreads: DemoSubject = async (now, storeFile) => {
  const threads = await Promise.all(THREAD_STORIES.map((story) => layOut(story, now, storeFile)));
  return Object.assign({}, ...threads) as Record<string, Fields>;
};

async function layOut(story: ThreadStory, now: Date, storeFile: StoreFile) {
  const { company, subject, said, resolvedOn, isUnread = false } = story;
  const toEntry = ([author, day, time, message]: Said) => ({
    authorUid: author.uid,
    authorRole: author.uid === ADMIN ? 'admin' : 'client',
    authorName: author.uid === ADMIN ? author.fullName : company.name,
    message,
    createdAt: dayAt(now, day, time),
    attachments: [] as object[],
  });
  const history = said.map(toEntry);
  const [opening, last] = [history[0]!, history.at(-1)!];
  if (story.hasFiles)
    opening.attachments = await storeFiles(opening.authorUid, opening.createdAt.toDate(), storeFile);

  const id = `demo-client-thread-${story.id}`;
  const owner = { clientId: company.contact.uid, companyId: company.contact.uid };
  const [isReply, byAdmin] = [history.length > 1, last.authorRole === 'admin'];
  const resolvedAt = resolvedOn && dayAt(now, resolvedOn);
  const thread = {
    ...owner,
    clientName: company.name,
    clientEmail: company.contact.email,
    subject,
    message: opening.message,
    status: byAdmin ? 'admin_replied' : isReply ? 'awaiting_admin' : 'open',
    priority: 'normal',
    readByAdmin: byAdmin || !isUnread,
    readByClient: !byAdmin || !isUnread,
    responseHistory: history,
    attachments: opening.attachments,
    lastMessagePreview: toPreview(last.message),
    lastActorRole: last.authorRole,
    lastActorName: last.authorName,
    createdAt: opening.createdAt,
    updatedAt: last.createdAt,
    ...(resolvedAt && { status: 'resolved', resolvedAt, resolvedBy: ADMIN, updatedAt: resolvedAt }),
  };
  const notice = {
    ...owner,
    type: 'client_message',
    clientMessageId: id,
    ...(byAdmin
      ? tellClient(subject, isReply, last.authorName)
      : tellAdmins(id, subject, isReply, company.name)),
    read: !isUnread,
    isRead: !isUnread,
    createdAt: last.createdAt,
    updatedAt: last.createdAt,
  };
  return {
    [`${CLIENT_THREADS}/${id}`]: thread,
    [`${byAdmin ? 'client' : 'admin'}_notifications/demo-notice-thread-${story.id}`]: notice,
  };
}

function tellClient(subject: string, isReply: boolean, author: string) {
  const body = isReply ? `Tavrel replied to "${subject}".` : `${author} sent you a message: "${subject}".`;
  return {
    title: isReply ? 'Admin Replied' : 'New Message from Tavrel',
    body,
    message: body,
    actionType: 'open_client_message',
    actionLabel: 'Open Message',
    route: '/(client)/chat-admin',
  };
}

function tellAdmins(id: string, subject: string, isReply: boolean, client: string) {
  return {
    actionType: isReply ? 'client_message_reply' : 'client_message_received',
    title: isReply ? 'Client Message Updated' : 'Client Message Received',
    message: isReply ? `${client} replied to "${subject}".` : `${client} sent: ${subject}`,
    route: `/(admin)/client-messages?id=${id}`,
  };
}

async function storeFiles(uploaderUid: string, time: Date, storeFile: StoreFile) {
  const scope = `client-admin-message-${uploaderUid}`;
  const name = 'Jetty sketch.png';
  const storagePath = toStoragePath({
    folder: `collaboration-attachments/${uploaderUid}/${scope}`,
    time,
    fileName: name,
  });
  const url = await storeFile(storagePath, drawSiteSketch(), 'image/png');
  const sheet = await storeAttachment(
    storeFile,
    { uploaderUid, scope, time, fileName: 'Drain data.pdf' },
    {
      sender: 'Delta Palm Foods',
      title: 'Second drain at the jetty',
      parts: [['Use', 'Rain water from the loading apron, through an oil trap, 200 mm pipe.']],
    },
  );
  return normalizeCollaborationAttachments([{ name, url, storagePath, mimeType: 'image/png' }, sheet]);
}
