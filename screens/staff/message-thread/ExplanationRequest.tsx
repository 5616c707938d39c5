import { StyleSheet, View } from 'react-native';
import { ExplanationSheet } from '@/screens/staff/shared/attendance/ExplanationSheet';
import type { FollowUp } from '@/screens/staff/shared/attendance/followUps';
import type { StaffIdentity } from '@/screens/staff/shared/member/useStaffMember';
import { readDayKey } from '@/services/staff/attendance/attendanceCalendar';
import { Button } from '@/ui/Button';
import type { ReplyDraft } from '@/ui/chat/useReplyDraft';
import { space } from '@/ui/layout';
import { Notice } from '@/ui/Notice';
import { formatWholeDay } from '@/values/deviceTimes';

export interface ExplanationRequestProps {
  followUp: FollowUp;
  /** Whether the form is open. */
  isExplaining: boolean;
  onOpen: () => void;
  onClose: () => void;
  sender: StaffIdentity;
  /** The reply that he had begun becomes the beginning of his explanation. */
  draft: ReplyDraft;
  reload: () => Promise<void>;
}

/** In place of the reply box: a plain reply would leave the day unexplained. */
export function ExplanationRequest({
  followUp,
  isExplaining,
  onOpen,
  onClose,
  sender,
  draft,
  reload,
}: ExplanationRequestProps) {
  const dayKey = followUp.dayKey ?? '';
  return (
    <View style={styles.request}>
      <Notice
        icon="help-circle"
        tone="brand"
      >{`Tavrel is waiting for your explanation of ${formatWholeDay(readDayKey(dayKey))}. It is kept with that day, and stands in this thread too.`}</Notice>
      <Button icon="edit-3" label="Explain This Day" onPress={onOpen} />
      {isExplaining && (
        <ExplanationSheet
          followUp={followUp}
          begun={draft.text}
          sender={sender}
          wording="reminders"
          onClose={onClose}
          onSent={async () => {
            draft.change({ text: '' });
            await reload();
          }}
          onFailed={reload}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ request: { gap: space.md } });
