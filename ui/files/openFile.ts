import { isWebAddress, openWebAddress } from '@/session/files/openWebAddress';
import { type AlertText, notifyAlert } from '@/shell/dialogs';

/** What the user reads when a file doesn't open. */
export interface FileAlerts {
  /** It has no address. */
  missing: AlertText;
  /** Its address isn't one that the app opens. */
  refused: AlertText;
  failed: AlertText;
}

/** Hands a file's link to the browser or the system's viewer. */
export async function openFile(address: string | null | undefined, alerts: FileAlerts): Promise<void> {
  if (!address) {
    notifyAlert(...alerts.missing);
  } else if (!isWebAddress(address)) {
    notifyAlert(...alerts.refused);
  } else {
    try {
      await openWebAddress(address);
    } catch (error) {
      console.warn('Open file error:', error);
      notifyAlert(...alerts.failed);
    }
  }
}
