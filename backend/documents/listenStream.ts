import type { Access } from '@/backend/access/engine';
import { asDocumentError, DocumentError, errorMessage, refused } from '@/backend/documents/errors';
import type { Identity } from '@/backend/documents/identity';
import { type Document, documentPathOf, type Names, pathOf } from '@/backend/documents/paths';
import { compileQuery, type Query, type StructuredQuery } from '@/backend/documents/query';
import type { Change, DocumentStore } from '@/backend/documents/store';
import { isObject, timeText } from '@/backend/documents/values';
import type { Channel, ChannelListener } from '@/backend/documents/webchannel';

/** Something that a client listens to: a query, or single records by their paths. */
interface Target {
  id: number;
  query: Query | null;
  paths: string[];
  /** Of a query with a limit: the records that the client has, in their order. */
  window: Document[] | null;
}

interface TargetRequest {
  targetId: number;
  query?: { parent: string; structuredQuery: StructuredQuery };
  documents?: { documents: string[] };
  resumeToken?: string;
}

export interface StreamOptions {
  store: DocumentStore;
  access: Access;
  names: Names;
  identity: Identity;
}

/** Answers one client's listeners and tells it of every change that concerns them. */
export function createListenStream(channel: Channel, options: StreamOptions): ChannelListener {
  const { store, access, names, identity } = options;
  const { caller } = identity;
  const targets = new Map<number, Target>();
  const stopListening = store.onChange(pass);

  function send(message: object) {
    channel.send(JSON.stringify(message));
  }

  function sendDocument(document: Document, ids: { targetIds?: number[]; removedTargetIds?: number[] }) {
    send({ documentChange: { document: names.toWire(document), ...ids } });
  }

  /** Until this arrives the client shows nothing: it says that all targets are complete up to now. */
  function sendSnapshot(change: object = {}) {
    send({
      targetChange: { ...change, readTime: timeText(store.version), resumeToken: tokenOf(store.version) },
    });
  }

  function find({ query, paths }: Target): Document[] {
    return query ? store.run(query) : paths.flatMap((path) => store.get(path) ?? []);
  }

  function matches({ query, paths }: Target, document: Document | null): document is Document {
    return document !== null && (query ? query.matches(document) : paths.includes(document.path));
  }

  function isGranted({ query, paths }: Target) {
    return query
      ? access.mayList(caller, query)
      : paths.every((path) => access.mayGet(caller, path, store.get(path)));
  }

  function add({ targetId: id, query, documents, resumeToken }: TargetRequest) {
    store.save();
    const target: Target = {
      id,
      query: query ? compileQuery(pathOf(query.parent), query.structuredQuery) : null,
      paths: (documents?.documents ?? []).map(documentPathOf),
      window: null,
    };
    if (!isGranted(target)) throw refused();
    const found = find(target);
    const isLimited = target.query !== null && target.query.limit !== null;
    if (isLimited) target.window = found;

    // A client that has an earlier result only needs the news.
    const changes = resumeToken ? store.changesSince(versionOf(resumeToken)) : null;
    const news = changes?.filter(({ before, after }) => matches(target, before) || matches(target, after));
    send({ targetChange: { targetChangeType: 'ADD', targetIds: [id] } });
    if (news && !(isLimited && news.length > 0)) {
      sendChanges(target, news);
    } else {
      if (resumeToken) send({ targetChange: { targetChangeType: 'RESET', targetIds: [id] } });
      for (const document of found) sendDocument(document, { targetIds: [id] });
    }
    sendSnapshot({ targetChangeType: 'CURRENT', targetIds: [id] });
    sendSnapshot();
    targets.set(id, target);
  }

  function refuse(id: number, { code, message }: DocumentError) {
    targets.delete(id);
    send({ targetChange: { targetChangeType: 'REMOVE', targetIds: [id], cause: { code, message } } });
  }

  function sendChanges(target: Target, changes: Change[]) {
    let sent = false;
    for (const { path, before, after } of changes) {
      if (matches(target, after)) sendDocument(after, { targetIds: [target.id] });
      else if (matches(target, before)) sendRemoval(target.id, path, after);
      else continue;
      sent = true;
    }
    return sent;
  }

  function sendRemoval(id: number, path: string, document: Document | null) {
    const removal = {
      document: names.nameOf(path),
      removedTargetIds: [id],
      readTime: timeText(store.version),
    };
    if (!document) send({ documentDelete: removal });
    // What has left the result may have left the caller's reach as well.
    else if (access.mayGet(caller, path, document)) sendDocument(document, { removedTargetIds: [id] });
    else send({ documentRemove: removal });
  }

  /** A change can push other records into a limited result, or out of it. */
  function sendWindow(target: Target, window: Document[], changes: Change[]) {
    const concerning = changes.filter(
      ({ before, after }) => matches(target, before) || matches(target, after),
    );
    if (concerning.length === 0) return false;
    const next = (target.query && moveWindow(target.query, window, concerning)) ?? find(target);
    const known = new Set(window);
    const kept = new Set(next.map(({ path }) => path));
    const news = next.filter((document) => !known.has(document));
    const gone = window.filter(({ path }) => !kept.has(path));
    target.window = next;
    for (const document of news) sendDocument(document, { targetIds: [target.id] });
    for (const { path } of gone) sendRemoval(target.id, path, store.get(path));
    return news.length + gone.length > 0;
  }

  function pass(changes: Change[]) {
    if (targets.size === 0 || endIfSessionEnded()) return;
    const rights = caller ? [`users/${caller.uid}`, `admin_access/${caller.uid}`] : [];
    const rightsChanged = changes.some(({ path }) => rights.includes(path));
    let sent = false;
    for (const target of targets.values()) {
      const recordChanged = changes.some(({ path, after }) => after && target.paths.includes(path));
      if ((rightsChanged || recordChanged) && !isGranted(target)) {
        refuse(target.id, refused());
      } else {
        const { window } = target;
        const news = window ? sendWindow(target, window, changes) : sendChanges(target, changes);
        sent ||= news;
      }
    }
    if (sent) sendSnapshot();
  }

  /** The client connects again by itself, with a fresh token if it can get one. */
  function endIfSessionEnded() {
    if (!identity.hasEnded()) return false;
    targets.clear();
    send(errorMessage(new DocumentError('UNAUTHENTICATED', 'The session has ended.')));
    return true;
  }

  return {
    receive(message) {
      if (!isObject(message) || endIfSessionEnded()) return;
      if (isObject(message.addTarget)) {
        const request = message.addTarget as unknown as TargetRequest;
        try {
          if (identity.isForged) throw new DocumentError('UNAUTHENTICATED', 'The token is not valid.');
          add(request);
        } catch (error) {
          refuse(request.targetId, asDocumentError(error));
        }
      }
      if (typeof message.removeTarget === 'number') {
        targets.delete(message.removeTarget);
        send({ targetChange: { targetChangeType: 'REMOVE', targetIds: [message.removeTarget] } });
      }
    },
    closed: stopListening,
  };
}

/**
 * The first records of a limited query after some changes. Null when records may move up that were never in it: only
 * then the whole collection has to be searched again.
 */
function moveWindow({ limit, matches, compare }: Query, window: Document[], changes: Change[]) {
  const changed = new Set(changes.map(({ path }) => path));
  const next = window.filter(({ path }) => !changed.has(path));
  for (const { after } of changes) if (after && matches(after)) next.push(after);
  next.sort(compare);
  const last = window.at(-1);
  const size = limit ?? Infinity;
  const isCertain =
    !last || window.length < size || next.filter((found) => compare(found, last) <= 0).length >= size;
  return isCertain ? next.slice(0, size) : null;
}

const tokenOf = (version: number) => Buffer.from(String(version)).toString('base64');
const versionOf = (token: string) => Number(Buffer.from(token, 'base64').toString());
