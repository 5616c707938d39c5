import { doc, type DocumentReference, query, where } from 'firebase/firestore';
import { recordsIn } from '@/records/places';
import { readRecords } from '@/records/reads';

/** How a notice names the conversation that it is about. */
type ThreadLink = 'staffMessageId' | 'clientMessageId';

/**
 * The administrators' notices about these conversations. One query for each: an administrator who can't read the inbox may
 * ask for no more.
 */
export async function findThreadNotices(
  link: ThreadLink,
  ids: readonly string[],
): Promise<DocumentReference[]> {
  const inbox = recordsIn('admin_notifications');
  const answers = await Promise.all(ids.map((id) => readRecords(query(inbox, where(link, '==', id)))));
  return answers.flat().map(({ id }) => doc(inbox, id));
}
