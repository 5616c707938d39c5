import { collection } from 'firebase/firestore';
import { type AdminFeedItem, type FeedEntry, toFeedItem } from '@/screens/admin/notifications/feedItem';
import { describeAdminNotice, describeClientNotice } from '@/screens/admin/notifications/noticeEntries';
import {
  describeActivity,
  describeConcern,
  describeRequest,
  describeStaffThread,
} from '@/screens/admin/notifications/workEntries';
import type { AdminPermissionKey } from '@/session/access/adminPermissionKeys';
import { db } from '@/session/backend';
import { readRecords, type Row } from '@/session/reads';
import { keepFirstOfEach } from '@/values/listOrder';
import { filterBySearch } from '@/values/search';

interface Source {
  /** Without it the collection isn't read at all. */
  permission: AdminPermissionKey;
  /** How many of its latest records are watched for changes. */
  watched: number;
  describe: (row: Row) => FeedEntry | null;
}

export const FEED_SOURCES = {
  project_requests: { permission: 'requests_view', watched: 30, describe: describeRequest },
  project_schedules: { permission: 'projects_view', watched: 30, describe: describeActivity },
  client_concerns: { permission: 'concerns_view', watched: 30, describe: describeConcern },
  client_notifications: { permission: 'notifications_view', watched: 50, describe: describeClientNotice },
  admin_notifications: { permission: 'notifications_view', watched: 50, describe: describeAdminNotice },
  staff_messages: { permission: 'staff_messages', watched: 50, describe: describeStaffThread },
} satisfies Record<string, Source>;

export type FeedSource = keyof typeof FEED_SOURCES;

export interface SourceFeed {
  /** Its records, whether or not they give an item. */
  count: number;
  items: AdminFeedItem[];
}

export async function loadFeedSource(source: FeedSource): Promise<SourceFeed> {
  const rows = await readRecords(collection(db, source));
  const entries = rows.map(FEED_SOURCES[source].describe).filter((entry) => entry !== null);
  return { count: rows.length, items: entries.map((entry) => toFeedItem(entry, source)) };
}

/** Newest first, and of doubles the newest. */
export function mergeFeeds(feeds: readonly (SourceFeed | undefined)[]): AdminFeedItem[] {
  const items = feeds
    .flatMap((feed) => feed?.items ?? [])
    .sort((one, other) => other.createdAtMs - one.createdAtMs);
  return keepFirstOfEach(items, ({ dedupeKey }) => dedupeKey);
}

export const FEED_FILTERS = {
  all: 'Total',
  unread: 'Unread',
  staff: 'Staff',
  task: 'Activities',
  system: 'System',
} as const;

export type AdminFeedFilter = keyof typeof FEED_FILTERS;

export function countFeed(items: readonly AdminFeedItem[]): Record<AdminFeedFilter, number> {
  const count = (filter: AdminFeedFilter) => items.filter((item) => passes(item, filter)).length;
  return {
    all: items.length,
    unread: count('unread'),
    staff: count('staff'),
    task: count('task'),
    system: count('system'),
  };
}

export function findFeedItems(items: readonly AdminFeedItem[], filter: AdminFeedFilter, search: string) {
  return filterBySearch(
    items.filter((item) => passes(item, filter)),
    search,
  );
}

function passes({ read, type }: AdminFeedItem, filter: AdminFeedFilter): boolean {
  return filter === 'all' || (filter === 'unread' ? !read : type === filter);
}
