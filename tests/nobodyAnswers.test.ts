import { getCompanyScope } from '@/company/companyScope';
import { getUserProfile } from '@/company/profiles';
import { loadRequestWorkspace } from '@/screens/admin/request-details/workspaceData';
import { loadQuotationReview } from '@/screens/client/quotation-review/quotationReviewData';
import { loadRequestDetails } from '@/screens/client/request-details/requestDetailsData';
import { loadClientRequests } from '@/screens/client/requests/requestsData';
import { describeRequestTo } from '@/services/commercial/requests/clientRequestWords';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, signInAs } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  const sent = { status: 'quotation_sent', quotationStatus: 'sent', quotationSendCount: 1 };
  await backend.put({ 'project_requests/r1': { companyId: COMPANY, clientId: COMPANY, ...sent } });
});

const limited = { clientAccessTier: 'restricted_access' };

test.each([
  ['a member of full access is there', {}, 'Your company contact can answer this quote.', null],
  [
    'his deletion is scheduled',
    { 'account_deletion_requests/member': { status: 'cooling_off' } },
    expect.stringMatching(/^Nobody in your company can answer/),
    expect.stringMatching(/^Nobody at Acme can answer/),
  ],
  [
    'that is undone, but he is limited',
    { 'account_deletion_requests/member': { status: 'cancelled' }, 'users/member': limited },
    expect.stringMatching(/^Nobody in your company can answer/),
    expect.stringMatching(/^Nobody at Acme can answer/),
  ],
])('who can answer a sent quotation is the same for both sides: %s', async (_, change, client, admin) => {
  await backend.records.commit(
    Object.entries({ 'users/founder': limited, ...change }).map(([set, data]) => ({
      set,
      data,
      merge: true,
    })),
  );
  await signInAs('restricted');
  const profile = await getUserProfile('restricted');
  const viewer = { scope: getCompanyScope(profile), profile };
  const pages = [await loadRequestDetails('r1', viewer), await loadQuotationReview('r1', viewer)];
  const { requests } = await loadClientRequests(viewer);
  const read = [...pages.map((page) => describeRequestTo(profile, page)), requests[0]!.words];
  expect(read.map(({ sentence }) => sentence)).toEqual([client, client, client]);
  await signInAs('admin');
  expect((await loadRequestWorkspace('r1'))?.nobodyThere?.nobody ?? null).toEqual(admin);
});
