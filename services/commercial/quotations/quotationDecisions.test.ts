import { Timestamp } from 'firebase/firestore';
import {
  deriveActiveQuotationDecisionState,
  deriveQuotationHistoryEntryDecisionState,
  readQuotationDecision,
} from './quotationDecisions';
import {
  applyApprovalNoteToLatestApprovedQuotationHistory,
  applyProjectLinkToLatestApprovedQuotationHistory,
  applyQuotationDecisionToLatestHistory,
  getLatestQuotationHistoryEntry,
  getNextQuotationHistoryVersionNumber,
  resolveQuotationHistoryVersionNumber,
  sortQuotationHistoryChronologically,
} from './quotationVersions';

const day = (date: number) => Timestamp.fromDate(new Date(2026, 2, date));
const first = { versionId: 'a', versionNumber: 1, sentAt: day(1), clientDecisionStatus: 'Approved' };
const second = { versionId: 'b', versionNumber: 2, sentAt: day(5), clientDecisionStatus: 'pending' };

describe('the versions of a quotation', () => {
  test('are ordered by when they were sent, however that was stored', () => {
    const history = [
      { versionId: 'text', sentAt: '2026-03-04T10:00:00Z' },
      { versionId: 'map', sentAt: { seconds: day(3).seconds, nanoseconds: 0 } },
      { versionId: 'date', sentAt: day(2).toDate() },
      { versionId: 'unsent' },
      { versionId: 'unreadable', sentAt: 'soon' },
      null,
    ];
    expect(sortQuotationHistoryChronologically(history).map(({ versionId }) => versionId)).toEqual([
      'unsent',
      'unreadable',
      'date',
      'map',
      'text',
    ]);
    expect(getLatestQuotationHistoryEntry(history)?.versionId).toBe('text');
    expect(getLatestQuotationHistoryEntry('none')).toBeNull();
  });

  test.each([
    [undefined, 1],
    [[first, second, {}], 4],
    [[{ versionNumber: '5' }, {}, {}], 6],
  ])('after %j comes number %i', (history, next) => {
    expect(getNextQuotationHistoryVersionNumber(history)).toBe(next);
  });

  test('are numbered by their place when they have no number', () => {
    const old = { sentAt: day(3), quotationFileName: 'quote.pdf' };
    expect(resolveQuotationHistoryVersionNumber({ ...old }, [old, first])).toBe(2);
    expect(resolveQuotationHistoryVersionNumber({ versionId: 'gone' }, [old, first])).toBe(2);
    expect(resolveQuotationHistoryVersionNumber({ versionId: 'gone' }, [])).toBe(1);
  });
});

describe('what is written onto a version', () => {
  const history = Object.freeze([Object.freeze(second), Object.freeze({ ...first, extra: 'kept' })]);

  test('the answer goes to the latest', () => {
    const answer = { status: 'declined', reason: ' Too much ', note: 'x', decidedBy: 'ann' } as const;
    const [older, latest] = applyQuotationDecisionToLatestHistory(history, answer);
    expect(older).toEqual({ ...first, extra: 'kept' });
    expect(latest).toEqual({
      ...second,
      clientDecisionStatus: 'declined',
      clientDecision: 'declined',
      clientDecisionReason: 'Too much',
      clientApprovalNote: null,
      clientDecisionAt: expect.any(Date),
      clientDecisionBy: 'ann',
      clientDecisionByName: null,
    });
    expect(applyQuotationDecisionToLatestHistory(history, { status: 'approved' })[1]).toMatchObject({
      approvedAt: expect.any(Date),
    });
    expect(applyQuotationDecisionToLatestHistory([], answer)).toEqual([]);
  });

  test('the note and the project go to the one that was approved', () => {
    const noted = applyApprovalNoteToLatestApprovedQuotationHistory(history, ' Start on Monday ');
    expect(noted.map(({ clientApprovalNote }) => clientApprovalNote)).toEqual(['Start on Monday', undefined]);
    const linked = applyProjectLinkToLatestApprovedQuotationHistory(history, { linkedProjectId: 'p1' });
    expect(linked[0]).toMatchObject({ projectId: 'p1', linkedProjectId: 'p1', approvedAt: expect.any(Date) });

    const sorted = [{ ...first, extra: 'kept' }, second];
    expect(applyApprovalNoteToLatestApprovedQuotationHistory(history, ' ')).toEqual(sorted);
    expect(applyProjectLinkToLatestApprovedQuotationHistory(history, { projectId: ' ' })).toEqual(sorted);
  });
});

test.each([
  [
    { quotationDecision: { status: 'declined', reason: ' No ' }, clientDecision: 'accepted' },
    'declined',
    'No',
  ],
  [{ clientDecision: 'Accepted', quotationStatus: 'declined' }, 'approved', null],
  [
    { quotationStatus: 'rejected', clientDeclineReason: 'Late', clientRevisionReason: 'x' },
    'declined',
    'Late',
  ],
  [{ quotationDecision: { note: 'x' }, quotationStatus: 'sent' }, undefined, undefined],
])('the answer in %j is %s', (request, status, reason) => {
  expect(readQuotationDecision(request)?.status).toBe(status);
  expect(readQuotationDecision(request)?.reason).toBe(reason);
});

const declined = { ...second, clientDecisionStatus: 'declined', clientDecisionReason: 'Too much' };
const byAdmin = { requestOrigin: 'admin_created' };

test.each([
  [undefined, 'none', 'No quotation has been sent yet.'],
  [byAdmin, 'none', 'No Proposal & Quotation package has been sent yet.'],
  [{ status: 'quotation_sent' }, 'awaiting', 'Awaiting client review.'],
  [{ quotationHistory: [second, first] }, 'awaiting', 'Awaiting client review.'],
  [{ quotationHistory: [second], clientDecision: 'accepted' }, 'approved', /^Client approved this quotation/],
  [{ quotationHistory: [declined, first] }, 'declined', 'Too much'],
  [{ quotationDecision: { status: 'declined' } }, 'declined', /resend a quotation/],
  [{ ...byAdmin, clientDecision: 'revision_requested' }, 'revision_requested', /resend a Proposal/],
  [{ quotationHistory: [declined], projectId: 'p1' }, 'live_project', /converted into a live project/],
])('the quotation of %j is %s', (request, status, body) => {
  const state = deriveActiveQuotationDecisionState(request);
  expect(state.status).toBe(status);
  expect(state.body).toMatch(body);
});

test('what became of each version', () => {
  const third = { versionId: 'c', sentAt: day(9) };
  const label = (request: object, version: object) =>
    deriveQuotationHistoryEntryDecisionState(
      { quotationHistory: [first, second, third], ...request },
      version,
    );

  expect(label({}, first).label).toBe('Approved by Client');
  expect(label({}, second)).toEqual({
    label: 'Superseded',
    detail: 'No client decision was recorded before this quotation was replaced.',
    decidedAt: null,
  });
  expect(label({}, third).label).toBe('Awaiting Client Decision');
  expect(label({}, { clientDecision: 'rejected', clientDecisionReason: 'Late' })).toMatchObject({
    label: 'Declined',
    detail: 'Late',
  });
  const answer = { quotationDecision: { status: 'approved', note: 'Start soon', decidedAt: day(10) } };
  expect(label(answer, third)).toEqual({
    label: 'Approved by Client',
    detail: 'Start soon',
    decidedAt: day(10).toDate(),
  });
  expect(label({ projectId: 'p1' }, third).label).toBe('Approved by Client - Converted to Live Project');
});
