import { getEmailEventCopy } from '@/services/work/emails/emailCopy';
import {
  buildTavrelEmailTemplate,
  toSubject,
  type DetailRow,
  type RenderedEmail,
} from '@/services/work/emails/emailLayout';
import { emailSettings } from '@/services/work/emails/emailSettings';
import { normalizeText } from '@/values/text';

interface WorkflowEmailInput {
  eventType: string;
  recipientName?: string | null;
  baseSubject?: string | null;
  baseBody?: string | null;
  /** Uses the given subject instead of the event's own. */
  forceSubject?: boolean;
  route?: string | null;
  actionLabel?: string;
  details?: DetailRow[];
  detailsTitle?: string;
  footerNote?: string;
}

/** The e-mail about an event: the text of its type first, then the event's own. */
export function buildTavrelWorkflowEmail(input: WorkflowEmailInput): RenderedEmail {
  const copy = getEmailEventCopy(input.eventType);
  const body = normalizeText(input.baseBody);
  const subject = toSubject((input.forceSubject && normalizeText(input.baseSubject)) || copy.subject);
  const url = buildTavrelActionUrl(input.route);
  return {
    subject,
    ...buildTavrelEmailTemplate({
      recipientName: input.recipientName,
      title: copy.title ?? subject,
      introMessage: introduce(body, copy.intro),
      detailsCard: {
        title: normalizeText(input.detailsTitle || copy.detailsTitle),
        rows: input.details ?? [],
      },
      primaryAction: url ? { url, label: normalizeText(input.actionLabel || copy.cta) } : null,
      footerNote: input.footerNote,
    }),
  };
}

/** Leaves out the introduction when the body already begins with it. */
function introduce(body: string, intro: string): string {
  if (!body) return intro;
  const repeatsIntro = body.toLowerCase().startsWith(intro.toLowerCase());
  return intro + (repeatsIntro ? body.slice(intro.length) : `\n\n${body}`);
}

/** The web address of a screen: route groups don't show in it. Null without a route. */
export function buildTavrelActionUrl(route: string | null | undefined): string | null {
  const address = normalizeText(route);
  if (!address) return null;
  if (/^https?:\/\//i.test(address)) return address;
  const [path, suffix] = splitAt(address, address.search(/[?#]/));
  const segments = path.split('/').filter((segment) => segment && !/^\(.*\)$/.test(segment));
  const base = emailSettings.webAddress.replace(/\/+$/, '');
  return [base, ...segments.map(encodeSegment)].join('/') + suffix;
}

function splitAt(text: string, index: number): [string, string] {
  return index < 0 ? [text, ''] : [text.slice(0, index), text.slice(index)];
}

/** A segment that is already encoded stays as it is. */
function encodeSegment(segment: string): string {
  try {
    return encodeURIComponent(decodeURIComponent(segment));
  } catch {
    return encodeURIComponent(segment);
  }
}
