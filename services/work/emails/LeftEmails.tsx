import { useEffect } from 'react';
import { useAuth } from '@/session/AuthProvider';
import { subscribeConnection } from '@/session/liveSubscriptions';

/**
 * Finishes the e-mails that the signed-in user's pages have left behind, when the app opens and whenever its network is
 * back. Mounted once, at the root.
 */
export function LeftEmails() {
  const { firebaseUser, appUser, loading } = useAuth();
  const uid = loading || !appUser ? undefined : firebaseUser?.uid;

  useEffect(() => {
    if (!uid) return undefined;
    const finish = () =>
      // The first script does without it.
      void import('@/services/work/emails/leftEvents')
        .then(({ finishLeftEvents }) => finishLeftEvents(uid))
        .catch((error: unknown) => console.info('Earlier e-mails stay for later:', error));
    finish();
    return subscribeConnection(finish) ?? undefined;
  }, [uid]);

  return null;
}
