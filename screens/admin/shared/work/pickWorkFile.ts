import { type AlertText, notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { type PickedFile, pickFiles } from '@/ui/forms/pickFiles';

const REPORT_TYPES = [
  'application/pdf',
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'image/*',
];

export interface PickAlerts {
  /** Shown if the picker returns a file without a name or URI. Defaults to `failed`. */
  unusable?: AlertText;
  failed: AlertText;
}

/**
 * Lets the user pick one report, deliverable or invoice. Returns null if the user cancels. If picking fails, shows an alert and
 * returns null.
 */
export async function pickWorkFile(alerts: PickAlerts, types = REPORT_TYPES): Promise<PickedFile | null> {
  try {
    const [file] = await pickFiles({ types });
    if (!file || (file.name && file.uri)) return file ?? null;
    notifyAlert(...(alerts.unusable ?? alerts.failed));
  } catch (error) {
    notifyFailure(error, ...alerts.failed, 'Pick file error:');
  }
  return null;
}
