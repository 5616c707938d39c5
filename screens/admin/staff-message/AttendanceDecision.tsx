import { StyleSheet, View } from 'react-native';
import type { ThreadAttendance } from '@/screens/admin/staff-message/threadData';
import type { ThreadActions } from '@/screens/admin/staff-message/useThreadActions';
import {
  getAttendanceFollowUpStatus,
  type AttendanceFollowUpStatus,
} from '@/services/staff/followUps/followUpStatus';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { AttachmentField } from '@/ui/forms/AttachmentField';
import { TextField } from '@/ui/forms/TextField';
import { Remark } from '@/ui/sections/Remark';
import { SectionHeading } from '@/ui/sections/Section';
import { lines } from '@/ui/styles/lines';
import { Text } from '@/ui/Text';
import type { AdminTone } from '@/ui/theme/tones';
import { ToneText } from '@/ui/ToneText';
import { formatWhenWithYear } from '@/values/deviceTimes';

const USUAL = {
  tone: 'brand',
  withoutReply: 'No staff reply is attached to this attendance issue yet.',
  placeholder: 'Decision note...',
} as const;

const BY_FOLLOW_UP: Record<
  AttendanceFollowUpStatus,
  { badge: string; tone: AdminTone; withoutReply: string; placeholder: string }
> = {
  none: { ...USUAL, badge: 'Open' },
  explanation_requested: {
    ...USUAL,
    badge: 'Waiting for Staff',
    withoutReply: 'Tavrel is waiting for the staff member to reply.',
  },
  explanation_submitted: {
    ...USUAL,
    badge: 'Reply Ready',
    placeholder: 'Add a short decision note for the staff member...',
  },
  rejected: {
    ...USUAL,
    badge: 'More Details Requested',
    tone: 'warning',
    placeholder: 'Optional internal note before you send another reminder...',
  },
  resolved: {
    ...USUAL,
    badge: 'Closed',
    tone: 'success',
    withoutReply: 'This attendance issue has already been closed.',
  },
};

const DECISIONS = [
  ['accepted_excused', 'Accept (Excused)', 'primary'],
  ['request_more_details', 'Request More Details', 'secondary'],
  ['rejected', 'Reject', 'caution'],
] as const;

export function AttendanceDecision({
  attendance,
  actions,
}: {
  attendance: ThreadAttendance;
  actions: ThreadActions;
}) {
  const { dayKey, record, statusLabel } = attendance;
  const { note, setNote, decide, running, busy } = actions;
  const followUpStatus = getAttendanceFollowUpStatus(record);
  const { badge, tone, withoutReply, placeholder } = BY_FOLLOW_UP[followUpStatus];
  return (
    <Card>
      <View style={[lines.wrap, styles.head]}>
        <ToneText kind="eyebrow" tone="brand">
          Attendance Decision
        </ToneText>
        <AdminStatusBadge label={badge} tone={tone} />
      </View>
      <SectionHeading
        title={statusLabel ? `${dayKey} • ${statusLabel}` : dayKey}
        subtitle="Final decisions close this thread automatically. Use more details only when you want the staff member to reply again."
      />
      {record?.staffExplanation ? (
        <Remark title="Staff Reply">
          <Text selectable>{record.staffExplanation}</Text>
          {record.staffExplanationNote && <ToneText>{`Note: ${record.staffExplanationNote}`}</ToneText>}
          {record.clockOutAttachments.length > 0 && (
            <AttachmentField attachments={record.clockOutAttachments} />
          )}
          {record.staffExplanationAt && (
            <ToneText kind="caption">{`Sent ${formatWhenWithYear(record.staffExplanationAt)}`}</ToneText>
          )}
        </Remark>
      ) : (
        <ToneText>{withoutReply}</ToneText>
      )}
      <TextField
        multiline
        label="Decision note"
        placeholder={placeholder}
        editable={!busy}
        value={note}
        onChangeText={setNote}
      />
      <ButtonRow>
        {DECISIONS.map(([resolution, label, kind]) => (
          <Button
            key={resolution}
            small
            kind={kind}
            label={label}
            running={running === resolution}
            disabled={busy || followUpStatus !== 'explanation_submitted'}
            onPress={() => void decide(resolution)}
          />
        ))}
      </ButtonRow>
    </Card>
  );
}

const styles = StyleSheet.create({ head: { justifyContent: 'space-between' } });
