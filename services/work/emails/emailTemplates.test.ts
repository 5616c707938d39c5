import { buildSafeFallbackEmail, buildTavrelEmailTemplate } from '@/services/work/emails/emailLayout';
import { emailSettings } from '@/services/work/emails/emailSettings';
import { buildTavrelActionUrl, buildTavrelWorkflowEmail } from '@/services/work/emails/emailTemplates';

beforeEach(() => {
  jest.replaceProperty(emailSettings, 'webAddress', 'https://app.example//');
  jest.replaceProperty(emailSettings, 'companyName', "O'Neill & Co");
});

test.each<[route: string | undefined, url: string | null]>([
  [undefined, null],
  ['  ', null],
  ['/(client)/task-details/T1?x=1', 'https://app.example/task-details/T1?x=1'],
  ['/(admin)/(tabs)/dashboard#top', 'https://app.example/dashboard#top'],
  ['/(client)', 'https://app.example'],
  ['/(client)/files/a b/a%20b/50%', 'https://app.example/files/a%20b/a%20b/50%25'],
  ['HTTPS://elsewhere.example/(x)?y#z', 'HTTPS://elsewhere.example/(x)?y#z'],
])('the link to %s', (route, url) => {
  expect(buildTavrelActionUrl(route)).toBe(url);
});

const intro = 'An activity has been marked as completed.';

test.each<
  [what: string, input: Parameters<typeof buildTavrelWorkflowEmail>[0], subject: string, text: string]
>([
  [
    "an event's own words, then its text and a link",
    {
      eventType: 'task_completed',
      recipientName: ' Ann ',
      baseSubject: 'Completion approved',
      baseBody: 'Noise survey is done.',
      route: '/(client)/task-details/T1',
    },
    'Activity Completed',
    `Activity Completed

Hi Ann,

${intro}

Noise survey is done.

Open Activity: https://app.example/task-details/T1

— O'Neill & Co`,
  ],
  [
    'a text that only repeats them once, and no button without a route',
    { eventType: 'task_completed', baseBody: intro.toUpperCase(), actionLabel: 'Open' },
    'Activity Completed',
    `Activity Completed

Hello,

${intro}

— O'Neill & Co`,
  ],
  [
    'a text that begins with them',
    { eventType: 'task_completed', baseBody: `${intro} Please look at it.` },
    'Activity Completed',
    `Activity Completed

Hello,

${intro} Please look at it.

— O'Neill & Co`,
  ],
  [
    'a subject of its own, on one line, and the details that say something',
    {
      eventType: 'no_such_event',
      forceSubject: true,
      baseSubject: 'Invoice Ready for Plant\r\n\nBcc: all@example.com',
      details: [
        { label: 'Invoice', value: 7 },
        { label: 'Due', value: ' ' },
      ],
      footerNote: 'Thank you.',
    },
    'Invoice Ready for Plant Bcc: all@example.com',
    `Invoice Ready for Plant Bcc: all@example.com

Hello,

A new update has been posted in your Tavrel workspace.

UPDATE DETAILS
- Invoice: 7

Thank you.

— O'Neill & Co`,
  ],
])('an e-mail has %s', (_, input, subject, text) => {
  const email = buildTavrelWorkflowEmail(input);
  expect(email).toMatchObject({ subject, text });
  expect(email.html.includes('<a href=')).toBe(text.includes('https://'));
});

test('what people typed is never markup', () => {
  const typed = `<b>A & "B"</b>`;
  const content = {
    recipientName: typed,
    title: typed,
    introMessage: `${typed}\r\n${typed}`,
    detailsCard: { title: typed, rows: [{ label: typed, value: typed }] },
    primaryAction: { label: typed, url: `https://app.example/"${typed}` },
    footerNote: typed,
  };
  const branded = buildTavrelEmailTemplate(content);
  const plain = buildSafeFallbackEmail({ subject: typed, body: content.introMessage, recipientName: typed });
  for (const { html, text } of [branded, plain]) {
    expect(html).not.toContain('<b>');
    expect(html).toContain('&lt;b&gt;A &amp; &quot;B&quot;&lt;/b&gt;<br>&lt;b&gt;');
    expect(html).toContain('O&#39;Neill &amp; Co');
    expect(text).toContain(typed);
  }
});
