import { Text } from '@/ui/Text';

/**
 * Lists cut off longer subjects, because some users write their whole message into the subject. Don't use `numberOfLines` instead:
 * it would also cut off the dot of unread threads.
 */
export const MAX_SUBJECT_LENGTH = 160;

/** Shows the whole subject above the messages of a thread if lists cut it off. */
export function LongSubject({ subject }: { subject: string }) {
  return subject.length > MAX_SUBJECT_LENGTH ? <Text strong>{subject}</Text> : null;
}
