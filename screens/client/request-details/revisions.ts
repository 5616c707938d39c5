import type { CommercialViewer } from '@/company/access/commercialAccess';
import { buildChangeRows, type QuotationChangeRow } from '@/screens/client/shared/requests/versionChanges';
import type { QuotationVersionLike } from '@/services/commercial/quotations/quotationRecord';
import { formatDate, readShownDate } from '@/values/shownDates';
import { normalizeText } from '@/values/text';

/** An earlier version of a quotation, with its changes from the version before it. */
export interface QuotationRevisionEntry {
  key: string;
  title: string;
  dateLabel: string;
  /** Empty for the first version. */
  rows: QuotationChangeRow[];
}

/**
 * Lists all earlier versions, newest first. Versions without visible changes are left out, so the revision numbers can have gaps.
 */
export function listRevisions(
  history: readonly QuotationVersionLike[],
  viewer: CommercialViewer | null,
): QuotationRevisionEntry[] {
  return history
    .slice(0, -1)
    .map((version, index) => ({
      key: normalizeText(version.versionId) || String(index),
      title: `Revision ${index + 1}`,
      dateLabel: formatDate(readShownDate(version.sentAt)),
      rows: buildChangeRows(history[index - 1], version, viewer),
    }))
    .filter(({ rows }, index) => index === 0 || rows.length > 0)
    .toReversed();
}
