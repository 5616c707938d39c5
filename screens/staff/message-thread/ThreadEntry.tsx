import { StyleSheet, View } from 'react-native';
import type { MergedThreadEntry } from '@/services/staff/threads/threadEntries';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import { MessageBubble } from '@/ui/chat/MessageBubble';
import { formatWhenWithYear } from '@/values/deviceTimes';
import { toStatusWords } from '@/values/statusWords';

const STATUS_CHANGES = new Map([
  ['open', 'Thread opened'],
  ['awaiting_admin', 'Staff replied — awaiting admin'],
  ['admin_replied', 'Admin replied'],
  ['resolved', 'Marked resolved'],
  ['archived', 'Thread archived'],
  ['', 'Status updated'],
]);

/** What somebody said, or a change of the thread's status. */
export function ThreadEntry({ entry }: { entry: MergedThreadEntry }) {
  const time = formatWhenWithYear(entry.createdAt);
  if (entry.entryType === 'status_change') {
    const change = STATUS_CHANGES.get(entry.status ?? '') ?? toStatusWords(entry.status);
    return (
      <View style={styles.change}>
        <AdminStatusBadge label={`${change}  ·  ${time}`} tone="default" />
      </View>
    );
  }
  const isOwn = entry.actorRole !== 'admin';
  return (
    <MessageBubble
      isOwn={isOwn}
      author={entry.actorName ?? (isOwn ? 'You' : 'Admin')}
      text={entry.message}
      attachments={entry.attachments}
      remark={entry.fromSiblingCopy ? 'Grouped copy' : undefined}
      time={time}
    />
  );
}

const styles = StyleSheet.create({ change: { alignItems: 'center' } });
