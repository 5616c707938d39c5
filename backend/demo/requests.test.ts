import { signInWithEmailAndPassword } from 'firebase/auth';
import { writeDemo } from '@/backend/demo/demo';
import { DEMO_PEOPLE, type DemoPerson } from '@/backend/demo/people';
import { getProposalPackageReadiness } from '@/services/commercial/proposalPackage';
import { deriveActiveQuotationDecisionState } from '@/services/commercial/quotationDecisions';
import { normalizeProjectRequest } from '@/services/commercial/requestRecord';
import { getRequestDisplayStatus } from '@/services/commercial/requestStatus';
import { auth } from '@/session/backend';
import { getCompanyScopedCollectionRows, resolveCompanyScope } from '@/session/companyRows';
import { startTestBackend, type TestBackend } from '@/tests/backend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await writeDemo(backend, 'secret-12');
});
afterAll(() => backend.close());

async function readRequests(person: DemoPerson) {
  const { uid, email } = DEMO_PEOPLE[person];
  await signInWithEmailAndPassword(auth, email, 'secret-12');
  const scope = resolveCompanyScope(uid, DEMO_PEOPLE.founder.uid);
  const rows = await getCompanyScopedCollectionRows('project_requests', scope);
  return rows.map(normalizeProjectRequest);
}

test('the demo company has requests in every state, each with what belongs to it', async () => {
  const requests = await readRequests('founder');
  expect(requests).toHaveLength(40);
  const shown = requests.map((request) =>
    getRequestDisplayStatus(request.status, request.linkedProjectStatus),
  );
  expect([...new Set(shown)].sort()).toEqual([
    'active',
    'approved_by_client',
    'awaiting_client_approval',
    'cancelled',
    'client_revision_requested',
    'completed',
    'declined',
    'pending_client_confirmation',
    'quotation_preparing',
    'quotation_sent',
    'submitted',
    'under_review',
  ]);

  const sent = requests.filter((request) => request.quotationHistory.length > 0);
  expect(sent.length).toBeGreaterThan(20);
  for (const request of sent) {
    expect(getProposalPackageReadiness(request, { mode: 'sent' }).missingFields).toEqual([]);
    expect(deriveActiveQuotationDecisionState(request).status).not.toBe('none');
  }
  const files = sent.map(async (request) => {
    const answer = await fetch(request.__protectedQuotationDocument?.url ?? '');
    return (await answer.text()).slice(0, 5);
  });
  expect(new Set(await Promise.all(files))).toEqual(new Set(['%PDF-']));
});

test('the restricted member sees the requests without amounts and files', async () => {
  const requests = await readRequests('restrictedMember');
  expect(requests).toHaveLength(40);
  expect(
    requests.filter((request) => request.quotationAmount ?? request.__protectedQuotationDocument),
  ).toEqual([]);
});
