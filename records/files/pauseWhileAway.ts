import type { UploadTask } from 'firebase/storage';

/** Lets an upload survive that the app isn't in front. Other systems than iOS let it go on meanwhile. */
export function pauseWhileAway(_task: UploadTask): () => void {
  return () => {};
}
