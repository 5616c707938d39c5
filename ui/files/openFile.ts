import { isWebAddress, openWebAddress } from '@/records/files/openWebAddress';
import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';

/** The alerts for a file that can't be opened. */
export interface FileAlerts {
  /** The file has no address. */
  missing: AlertText;
  /** The app doesn't open addresses of this kind. */
  refused: AlertText;
  failed: AlertText;
}

/** Opens a file's link in the browser or the system's viewer. */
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
