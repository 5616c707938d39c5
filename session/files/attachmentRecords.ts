import { normalizeText, textOrNull } from '@/values/text';

// Attachments as values. Rules and demo data read them too, so nothing here knows the backend.

/** A file picked on the device and not yet uploaded. */
export interface AttachmentDraft {
  name: string;
  /** Its address on the device. */
  uri: string;
  mimeType: string | null;
  sizeBytes: number | null;
}

/** An uploaded file as messages, concerns and attendance days keep it. */
export interface CollaborationAttachment {
  id: string;
  name: string;
  url: string;
  /** Tells the files of a list apart. */
  storagePath: string;
  mimeType: string | null;
  sizeBytes: number | null;
  /** The device's time as ISO-8601 text. */
  uploadedAt: string | null;
  uploadedByUid: string | null;
}

function normalizeAttachmentDraft(value: unknown): AttachmentDraft | null {
  const draft = readFields(value);
  const name = normalizeText(draft.name);
  const uri = normalizeText(draft.uri);
  if (!name || !uri) return null;
  return { name, uri, mimeType: textOrNull(draft.mimeType), sizeBytes: readSize(draft.sizeBytes) };
}

/** Without repeats of one file; the first copy stays. */
export function normalizeAttachmentDrafts(values: readonly unknown[] | null | undefined): AttachmentDraft[] {
  return readList(values, normalizeAttachmentDraft, ({ name, uri }) => `${name}|${uri}`);
}

function normalizeCollaborationAttachment(value: unknown): CollaborationAttachment | null {
  const attachment = readFields(value);
  const name = normalizeText(attachment.name);
  const url = normalizeText(attachment.url);
  const storagePath = normalizeText(attachment.storagePath);
  if (!name || !url || !storagePath) return null;
  return {
    id: normalizeText(attachment.id) || newAttachmentId(),
    name,
    url,
    storagePath,
    mimeType: textOrNull(attachment.mimeType),
    sizeBytes: readSize(attachment.sizeBytes),
    uploadedAt: textOrNull(attachment.uploadedAt),
    uploadedByUid: textOrNull(attachment.uploadedByUid),
  };
}

/** Every list of attachments passes here before it is written. */
export function normalizeCollaborationAttachments(
  values: readonly unknown[] | null | undefined,
): CollaborationAttachment[] {
  return readList(values, normalizeCollaborationAttachment, ({ storagePath }) => storagePath);
}

function readList<Item>(
  values: readonly unknown[] | null | undefined,
  normalize: (value: unknown) => Item | null,
  keyOf: (item: Item) => string,
): Item[] {
  const items = new Map<string, Item>();
  for (const value of values ?? []) {
    const item = normalize(value);
    if (item && !items.has(keyOf(item))) items.set(keyOf(item), item);
  }
  return [...items.values()];
}

function readFields(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};
}

function readSize(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}

export function newAttachmentId(): string {
  return `${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
}
