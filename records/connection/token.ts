import { auth } from '@/records/connection/backend';
import { throwInWords } from '@/records/errors';

/**
 * To be awaited before the client library sends something with the sign-in's token. That runs out after an hour, and
 * without network it can't be renewed: an upload would then stand still for good, and a server function would be called by
 * nobody.
 */
export async function renewToken(): Promise<void> {
  await auth.currentUser?.getIdToken().catch(throwInWords);
}
