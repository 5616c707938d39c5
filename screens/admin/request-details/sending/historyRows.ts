import type { Row } from '@/records/storedRecords';
import { formatWorkspaceDate } from '@/screens/admin/request-details/parts/formatWorkspaceDate';
import { deriveQuotationHistoryEntryDecisionState } from '@/services/commercial/quotations/decisionState';
import { formatMoneyPreview } from '@/services/commercial/quotations/quotationAmounts';
import { readQuotationVersions } from '@/services/commercial/quotations/quotationRecord';
import {
  resolveQuotationHistoryVersionNumber,
  sortQuotationHistoryChronologically,
} from '@/services/commercial/quotations/quotationVersions';
import { firstText } from '@/values/text';

export type HistoryRow = ReturnType<typeof toHistoryRows>[number];

/** Returns the sent versions of the quotation, newest first. Each row shows `lines`, and opens a sheet that shows `details`. */
export function toHistoryRows(request: Row<'project_requests'>) {
  const versions = sortQuotationHistoryChronologically(readQuotationVersions(request.quotationHistory));
  return versions.toReversed().map((version) => {
    const number = resolveQuotationHistoryVersionNumber(version, versions);
    const title = firstText(version.quotationFileTitle, version.quotationFileName, version.adjustedTitle);
    const [sent, sender] = [formatWorkspaceDate(version.sentAt), version.sentByName ?? 'Tavrel admin'];
    const money = formatMoneyPreview(version.currency, version.amount);
    const changed = version.changedFields.join(', ');
    const { label, detail, decidedAt } = deriveQuotationHistoryEntryDecisionState(request, version);
    const isRejection = label === 'Revision Requested' || label === 'Declined';
    const decided = decidedAt ?? version.clientDecisionAt;
    return {
      heading: `Version ${number} - ${title || 'Sent quotation'}`,
      lines: [
        `Sent ${sent} - ${sender}`,
        [version.amount && money, version.estimatedDuration].filter(Boolean).join(', '),
        changed && `Changed: ${changed}`,
      ].filter(Boolean),
      decision: label,
      decisionLine: isRejection && detail ? `${label} - ${detail}` : label,
      note: label === 'Superseded' ? detail : null,
      fileUrl: version.quotationFileUrl,
      details: {
        Version: String(number),
        Title: title || 'Quotation',
        Sent: sent,
        'Sent by': sender,
        Amount: money,
        Duration: version.estimatedDuration || 'Not set',
        'Target date': formatWorkspaceDate(version.targetCompletionDate),
        'Client decision': label,
        'Status note': detail,
        'Changed fields': changed,
        'Decision date': decided && formatWorkspaceDate(decided),
        'Change summary': version.changeSummary,
        'Why changed': version.whyChanged,
        'Client decision reason': version.clientDecisionReason,
        'Decision by': version.clientDecisionByName,
        'Client approval note': version.clientApprovalNote,
      },
    };
  });
}
