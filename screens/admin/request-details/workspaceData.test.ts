import { describeDocumentSource } from '@/screens/admin/request-details/preparation/documentSource';
import { loadRequestWorkspace } from '@/screens/admin/request-details/workspaceData';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, signInWith } from '@/tests/people';

const listed = { requestId: 'r1', category: 'Quote', status: 'issued' };

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await backend.put({
    'project_requests/r1': {
      clientId: 'founder',
      projectId: 'gone',
      sourcePreviousQuotationDocumentInherited: true,
    },
    'project_requests/r1/commercial/private': {
      quotationDraftDocumentName: 'Offer.pdf',
      quotationDraftDocumentUrl: 'https://files.test/offer',
      quotationDraftDocumentStoragePath: 'quotation-documents/earlier/offer',
      quotationDraftUpdatedAt: new Date('2026-03-02'),
    },
    'users/founder/client_documents/copy': {
      ...listed,
      title: 'OFFER.pdf',
      fileUrl: 'https://files.test/offer',
    },
    'users/founder/client_documents/newer': {
      ...listed,
      title: 'Second offer',
      downloadURL: 'https://files.test/second',
      createdAt: new Date('2026-03-03'),
    },
    'users/founder/client_documents/report': { ...listed, category: 'report', title: 'Report' },
    'projects/p1': { requestId: 'r1', status: 'completed' },
  });
  await signInWith(backend, 'requests_view');
});

test('"requests_view" is enough to load a request with its client, project and quotation files, newest first', async () => {
  const { request, client, documents } = (await loadRequestWorkspace('r1'))!;
  expect([request.linkedProjectStatus, client?.companyName]).toEqual(['completed', 'Acme']);
  expect(
    documents.map((document) => [
      document.title,
      document.fileUrl,
      describeDocumentSource(request, document),
    ]),
  ).toEqual([
    ['Second offer', 'https://files.test/second', 'Issued'],
    ['Offer.pdf', 'https://files.test/offer', 'Inherited from previous package'],
  ]);
  const uploadedSince = { ...documents[1]!, storagePath: 'quotation-documents/r1/offer' };
  expect(describeDocumentSource(request, uploadedSince)).toBe('Current quotation document');
  expect(await loadRequestWorkspace('r2')).toBeNull();
});

test.each([
  ['get', /commercial/],
  ['list', /client_documents/],
] as const)(
  "a request doesn't load if reading fails (%s of %s), otherwise an old quotation file could be sent",
  async (action, path) => {
    backend.fail(action, path);
    await expect(loadRequestWorkspace('r1')).rejects.toThrow('Failed on purpose.');
  },
);
