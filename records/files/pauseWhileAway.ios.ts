import type { UploadTask } from 'firebase/storage';
import { AppState } from 'react-native';

/** iOS stops the app a few seconds after another one has come to the front, and closes the connection. */
export function pauseWhileAway(task: UploadTask): () => void {
  const listener = AppState.addEventListener('change', (state) => {
    if (state === 'background') task.pause();
    if (state === 'active') task.resume();
  });
  return () => listener.remove();
}
