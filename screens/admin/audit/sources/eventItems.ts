import { type AppAuditFeedItem, type AuditAudience, findLatestTime } from '@/screens/admin/audit/auditItem';
import type { Row } from '@/session/storedRecords';
import { firstText, normalizeText, normalizeWord } from '@/values/text';

const TONES = { admin: 'info', staff: 'warning', client: 'success', everyone: 'success' } as const;

/**
 * An event's route is whatever its writer sent, and the router hands other sites' addresses to the browser, which begin with
 * two slashes once it has dropped the groups. The browser takes a backslash for a slash, and drops tabs and line breaks.
 */
const PAGE_OF_THE_APP = /^(?!.*\/\/)\/[^\\\t\n\r]*$/s;

export function toEventItem(event: Row<'app_audit_events'>): AppAuditFeedItem {
  const tab = deriveAuditTabFromEvent(event);
  const actorName = firstText(event.actorName, event.actorEmail);
  const route = firstText(event.route, '/(admin)/app-audit');
  return {
    id: `audit-${event.id}`,
    tab,
    title: firstText(event.actionLabel, 'Audit event'),
    subtitle: firstText(event.summary, event.entityLabel, event.entityType, 'App activity recorded.'),
    meta:
      [actorName, firstText(event.companyName, event.clientName)].filter(Boolean).join(' | ') ||
      'Audit trail',
    tone: TONES[tab],
    route: PAGE_OF_THE_APP.test(route) ? route : '',
    companyName: normalizeText(event.companyName),
    clientName: normalizeText(event.clientName),
    actorName,
    occurredAt: findLatestTime(event.createdAt),
  };
}

function deriveAuditTabFromEvent(event: Row<'app_audit_events'>): AuditAudience {
  const [type, role] = [normalizeWord(event.actionType), normalizeWord(event.actorRole)];
  if (/^(staff|activity)_|correction|revision/.test(type)) return role === 'admin' ? 'admin' : 'staff';
  if (/^(client_message|proposal_|quotation_)/.test(type)) return 'client';
  return role === 'admin' || role === 'staff' || role === 'client' ? role : 'everyone';
}
