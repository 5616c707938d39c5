import {
  type AdminFeedItem,
  type AdminFeedKind,
  formatRelativeTime,
} from '@/screens/admin/notifications/feedItem';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import type { IconName } from '@/ui/Icon';
import { InboxRow } from '@/ui/lists/InboxRow';
import { lines } from '@/ui/styles/lines';
import type { AdminTone } from '@/ui/theme/tones';
import { ToneText } from '@/ui/ToneText';
import { toStatusWords } from '@/values/statusWords';

const LOOKS: Record<AdminFeedKind, { icon: IconName; tone: AdminTone }> = {
  request: { icon: 'clipboard', tone: 'info' },
  task: { icon: 'trello', tone: 'success' },
  concern: { icon: 'alert-circle', tone: 'danger' },
  document: { icon: 'file-text', tone: 'warning' },
  staff: { icon: 'message-square', tone: 'brand' },
  system: { icon: 'shield', tone: 'info' },
};

export interface RowActions {
  onOpen: (item: AdminFeedItem) => unknown;
  onDelete: (item: AdminFeedItem) => unknown;
}

export function NotificationRow({ item, onOpen, onDelete }: RowActions & { item: AdminFeedItem }) {
  const { type, title, message, status, source, read, createdAtMs, deletable } = item;
  return (
    <InboxRow
      {...LOOKS[type]}
      title={title}
      unread={!read}
      message={message}
      messageLines={2}
      time={formatRelativeTime(createdAtMs)}
      onOpen={() => onOpen(item)}
      onDelete={deletable ? () => onDelete(item) : undefined}
    >
      <Fact>{toStatusWords(type)}</Fact>
      <AdminStatusBadge tone={read ? 'default' : 'warning'} label={toStatusWords(status)} />
      <Fact>{toStatusWords(source)}</Fact>
    </InboxRow>
  );
}

/** Only the status is a badge. The icon already has the type's colour. */
function Fact({ children }: { children: string }) {
  return (
    <ToneText kind="caption" style={lines.status}>
      {children}
    </ToneText>
  );
}
