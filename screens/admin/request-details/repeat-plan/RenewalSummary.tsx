import { Box, Line, Lines } from '@/screens/admin/request-details/parts/Box';
import {
  describeRenewal,
  type TemplateCounts,
} from '@/screens/admin/request-details/repeat-plan/renewalTexts';
import { useMayManage } from '@/screens/admin/request-details/state/useMayManage';
import type { RepeatServiceLike } from '@/services/commercial/renewals/renewalDates';

interface RenewalSummaryProps {
  record: RepeatServiceLike;
  counts: TemplateCounts;
  variant: 'card' | 'dialog';
}

export function RenewalSummary({ record, counts, variant }: RenewalSummaryProps) {
  const { lines, countLine, notes, refusal } = describeRenewal(record, counts, variant);
  const mayManage = useMayManage();
  const isComplete = Boolean(record.recurrenceFrequency && record.recurrenceStartDate);
  return (
    <Box title={variant === 'card' ? 'Next Renewal Preview' : undefined}>
      <Lines lines={lines} />
      {countLine ? <Line>{countLine}</Line> : null}
      {notes.map((note) => (
        <Line key={note} tone="brand">
          {note}
        </Line>
      ))}
      {/* If the plan is incomplete, this line asks for the missing entries. */}
      {variant === 'card' && (isComplete || mayManage) && (
        <Line tone={refusal ? 'danger' : 'brand'}>
          {refusal || 'Ready to generate after save and confirmation.'}
        </Line>
      )}
    </Box>
  );
}
