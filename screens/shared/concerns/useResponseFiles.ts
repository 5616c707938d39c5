import { useState } from 'react';
import { type AttachmentDraft, uploadCollaborationAttachments } from '@/records/files/attachments';
import type { ClientConcern } from '@/services/work/concerns/concernRecord';
import { firstText } from '@/values/text';

/**
 * The files picked for an answer to a concern. They leave the form as soon as the concern's history has them, even if a
 * later step failed: another attempt would add them twice.
 */
export function useResponseFiles({ companyId, clientId, responseHistory }: ClientConcern) {
  const [drafts, setDrafts] = useState<AttachmentDraft[]>([]);
  const [sent, setSent] = useState<{ drafts: AttachmentDraft[]; firstPath?: string } | null>(null);

  const isInHistory = responseHistory.some(({ attachments }) =>
    attachments.some(({ storagePath }) => storagePath === sent?.firstPath),
  );
  if (sent && isInHistory) {
    setDrafts(drafts.filter((draft) => !sent.drafts.includes(draft)));
    setSent(null);
  }

  /** `owner` names the folder of a concern that belongs to nobody. */
  async function upload(uploaderUid: string, owner: string) {
    const scope = `concern-${firstText(companyId, clientId, owner)}`;
    const attachments = await uploadCollaborationAttachments({ uploaderUid, scope, files: drafts });
    setSent({ drafts, firstPath: attachments[0]?.storagePath });
    return attachments;
  }

  return { drafts, setDrafts, upload };
}
