import type { RouteTarget } from '@/services/communication/notices/noticeRoutes';
import { toCopiedMillis } from '@/values/storedTimes';

export type AuditAudience = 'admin' | 'client' | 'staff' | 'everyone';
export type AppAuditTab = 'overview' | AuditAudience;

/** One row of the feed: an audited action, or something that is open right now. */
export interface AppAuditFeedItem {
  /** The item's kind and the id of its record, such as "closeout-p1". The filters go by the kind. */
  id: string;
  tab: AuditAudience;
  title: string;
  subtitle: string;
  meta: string;
  tone: 'info' | 'success' | 'warning' | 'danger';
  /** Empty when the row leads nowhere. */
  route: string | Exclude<RouteTarget, string>;
  companyName?: string;
  clientName?: string;
  /** Whose work or conversation it is. What the row says may be somebody else's words. */
  staffName?: string;
  /** Who did it: only an audited action knows. */
  actorName?: string;
  /** In milliseconds, 0 when unknown. Only the dozen items that are drawn, of thousands, have it written out. */
  occurredAt: number;
}

export function findLatestTime(...times: unknown[]): number {
  return Math.max(0, ...times.map(toCopiedMillis).filter(Number.isFinite));
}

/** The address of a record's page in the admin console. */
export function routeTo(page: string, id: string): string {
  return `/(admin)/${page}/${encodeURIComponent(id)}`;
}
