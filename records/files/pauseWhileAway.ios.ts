import type { UploadTask } from 'firebase/storage';
import { AppState } from 'react-native';

/** Pauses an upload while the app is in the background. iOS suspends the app after a few seconds and closes its connections. */
export function pauseWhileAway(task: UploadTask): () => void {
  const listener = AppState.addEventListener('change', (state) => {
    if (state === 'background') task.pause();
    if (state === 'active') task.resume();
  });
  return () => listener.remove();
}
