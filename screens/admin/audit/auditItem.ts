import { toCopiedMillis } from '@/values/storedTimes';
import { normalizeText } from '@/values/text';

export type AuditAudience = 'admin' | 'client' | 'staff' | 'everyone';
export type AppAuditTab = 'overview' | AuditAudience;

/** One row of the feed: an audited action, or something that is open right now. */
export interface AppAuditFeedItem {
  /** Its kind and the id of its record: "closeout-p1". The filters test the kind. */
  id: string;
  tab: AuditAudience;
  title: string;
  subtitle: string;
  meta: string;
  tone: 'info' | 'success' | 'warning' | 'danger';
  /** Empty when the row leads nowhere. */
  route: string;
  companyName?: string;
  clientName?: string;
  actorName?: string;
  /** In milliseconds, 0 when unknown. Of thousands of items a dozen are drawn, and only they get it in words. */
  occurredAt: number;
}

/** Like `firstText`, but a stored `false` or 0 holds nothing either. */
export function chooseText(...values: unknown[]): string {
  return normalizeText(values.find((value) => value && normalizeText(value)));
}

/** The same for stored words, such as a status. */
export function chooseWord(...values: unknown[]): string {
  return chooseText(...values).toLowerCase();
}

export function findLatestTime(...times: unknown[]): number {
  return Math.max(0, ...times.map(toCopiedMillis).filter(Number.isFinite));
}

/** A page of the console for a record. */
export function routeTo(page: string, id: string): string {
  return `/(admin)/${page}/${encodeURIComponent(id)}`;
}
