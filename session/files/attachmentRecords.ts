import { drawTimedId } from '@/values/entryIds';
import { keepFirstOfEach } from '@/values/listOrder';
import { readFields, readNumber } from '@/values/recordShape';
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
  return { name, uri, mimeType: textOrNull(draft.mimeType), sizeBytes: readNumber(draft.sizeBytes) };
}

/** Without repeats of one file; the first copy stays. */
export function normalizeAttachmentDrafts(values: unknown): AttachmentDraft[] {
  return readList(values, normalizeAttachmentDraft, ({ name, uri }) => `${name}|${uri}`);
}

function normalizeCollaborationAttachment(value: unknown): CollaborationAttachment | null {
  const attachment = readFields(value);
  const name = normalizeText(attachment.name);
  const url = normalizeText(attachment.url);
  const storagePath = normalizeText(attachment.storagePath);
  if (!name || !url || !storagePath) return null;
  return {
    id: normalizeText(attachment.id) || drawTimedId(),
    name,
    url,
    storagePath,
    mimeType: textOrNull(attachment.mimeType),
    sizeBytes: readNumber(attachment.sizeBytes),
    uploadedAt: textOrNull(attachment.uploadedAt),
    uploadedByUid: textOrNull(attachment.uploadedByUid),
  };
}

/** Every list of attachments passes here before it is written. */
export function normalizeCollaborationAttachments(values: unknown): CollaborationAttachment[] {
  return readList(values, normalizeCollaborationAttachment, ({ storagePath }) => storagePath);
}

function readList<Item>(
  values: unknown,
  normalize: (value: unknown) => Item | null,
  keyOf: (item: Item) => string,
): Item[] {
  const items = Array.isArray(values) ? values.flatMap((value) => normalize(value) ?? []) : [];
  return keepFirstOfEach(items, keyOf);
}
