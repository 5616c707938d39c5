import {
  type AppAuditFeedItem,
  type AuditAudience,
  chooseText,
  chooseWord,
  findLatestTime,
} from '@/screens/admin/audit/auditItem';
import type { Row } from '@/session/storedRecords';

const TONES = { admin: 'info', staff: 'warning', client: 'success', everyone: 'success' } as const;

/**
 * An event's route is whatever its writer sent, and the router hands other sites' addresses to the browser. That takes a
 * backslash for a slash, and drops tabs and line breaks.
 */
const PAGE_OF_THE_APP = /^\/(?!\/)[^\\\t\n\r]*$/;

export function toEventItem(event: Row<'app_audit_events'>): AppAuditFeedItem {
  const tab = deriveAuditTabFromEvent(event);
  const actorName = chooseText(event.actorName, event.actorEmail);
  const route = chooseText(event.route, '/(admin)/app-audit');
  return {
    id: `audit-${event.id}`,
    tab,
    title: chooseText(event.actionLabel, 'Audit event'),
    subtitle: chooseText(event.summary, event.entityLabel, event.entityType, 'App activity recorded.'),
    meta:
      [actorName, chooseText(event.companyName, event.clientName)].filter(Boolean).join(' | ') ||
      'Audit trail',
    tone: TONES[tab],
    route: PAGE_OF_THE_APP.test(route) ? route : '',
    companyName: chooseText(event.companyName),
    clientName: chooseText(event.clientName),
    actorName,
    occurredAt: findLatestTime(event.createdAt),
  };
}

function deriveAuditTabFromEvent(event: Row<'app_audit_events'>): AuditAudience {
  const [type, role] = [chooseWord(event.actionType), chooseWord(event.actorRole)];
  if (/^(staff|activity)_|correction|revision/.test(type)) return role === 'admin' ? 'admin' : 'staff';
  if (/^(client_message|proposal_|quotation_)/.test(type)) return 'client';
  return role === 'admin' || role === 'staff' || role === 'client' ? role : 'everyone';
}
