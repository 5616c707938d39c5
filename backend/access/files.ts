import { isSelf } from '@/backend/access/callers';
import type { FileRuleTable, UploadFacts } from '@/backend/access/rules';
import { allowedContentTypes, UPLOAD_SECURITY_LIMITS } from '@/session/uploadPolicy';

export const UPLOAD_RULES: FileRuleTable = {
  // Others read these files by their download address.
  'collaboration-attachments/{uploaderId}/{scope}/{name}': {
    read: (context) => isSelf(context, context.ids.uploaderId),
    upload: (context, file) => isSelf(context, context.ids.uploaderId) && isDocument(file),
  },
};

/** The app can't always tell a file's size before it is sent. */
function isDocument({ size, contentType }: UploadFacts): boolean {
  return (
    size <= UPLOAD_SECURITY_LIMITS.defaultMaxBytes &&
    allowedContentTypes('collaboration_attachment').includes(contentType)
  );
}
