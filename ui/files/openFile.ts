import { isWebUrl, openWebUrl } from '@/records/files/openWebUrl';
import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';

/** The alerts for a file that can't be opened. */
export interface FileAlerts {
  /** Shown if the file has no URL. */
  missing: AlertText;
  /** Shown if the URL doesn't begin with "http://" or "https://". */
  refused: AlertText;
  failed: AlertText;
}

/** Opens a file in the browser or the system's viewer. */
export async function openFile(url: string | null | undefined, alerts: FileAlerts): Promise<void> {
  if (!url) {
    notifyAlert(...alerts.missing);
  } else if (!isWebUrl(url)) {
    notifyAlert(...alerts.refused);
  } else {
    try {
      await openWebUrl(url);
    } catch (error) {
      console.warn('Open file error:', error);
      notifyAlert(...alerts.failed);
    }
  }
}
