import {
  issueInvoice,
  prepareBillingReminder,
  preparePurchaseOrderRequest,
} from '@/services/commercial/billing/billingActions';
import { toProjectSubject } from '@/services/work/notices/projectSubject';
import { startTestBackendOnDisk, type TestBackendOnDisk } from '@/tests/backend';
import { addPeople, COMPANY, signInWith } from '@/tests/people';

const bill = { project: toProjectSubject('p1', { clientId: COMPANY }), actor: { id: null, name: 'Funke' } };

let backend: TestBackendOnDisk;
beforeAll(async () => {
  backend = await startTestBackendOnDisk();
  await addPeople(backend);
  await backend.put({ 'projects/p1': { clientId: COMPANY } });
  await signInWith(backend, 'billing_manage');
});
afterAll(() => backend.close());

const noticeTitles = () => backend.records.list('client_notifications').map(({ data }) => data.title);

function countSteps(type: string) {
  const { history } = backend.records.get('projects/p1/commercial/billing')!.data;
  return (history as { type: string }[]).filter((entry) => entry.type === type).length;
}

/** Returns whether the form was told that the invoice is stored, and whether the action failed. */
async function send(invoiceNumber: string) {
  const details = {
    invoiceNumber,
    invoiceDate: '2026-03-05',
    invoiceDueDate: '2026-04-04',
    invoiceAmount: '1,075',
    invoiceCurrency: 'NGN',
    invoiceAdminNote: null,
    invoiceProfile: null,
  };
  const file = { fileName: 'invoice.pdf', file: new Blob(['%PDF'], { type: 'application/pdf' }) };
  const onStored = jest.fn();
  const failed = await issueInvoice(bill, { details, file }, onStored).then(
    () => false,
    () => true,
  );
  await backend.settle();
  return { stored: onStored.mock.calls.length === 1, failed };
}

test('an upload stays exactly when a record names it', async () => {
  const healRecord = backend.fail('write', /commercial/);
  expect(await send('A-1')).toEqual({ stored: false, failed: true });
  healRecord();
  while (backend.countFiles() > 0) await backend.settle();

  expect(await send('A-1')).toEqual({ stored: true, failed: false });
  const healNotices = backend.fail('write', /^client_notifications/);
  expect(await send('A-2')).toEqual({ stored: true, failed: true });
  healNotices();
  expect(backend.countFiles()).toBe(2);

  await send('A-3');
  expect(noticeTitles()).toEqual(expect.arrayContaining(['Invoice Ready', 'Invoice Updated']));
});

test('a reminder is an e-mail alone, is not written down when that fails, and goes out once', async () => {
  const before = { notices: noticeTitles(), project: backend.read('projects/p1') };
  const remind = prepareBillingReminder(bill, 'payment_reminder_sent', 'A-3');
  const healEmail = backend.fail('write', /^notification_events/);
  await expect(remind()).rejects.toThrow('Failed on purpose.');
  healEmail();
  expect(backend.read('projects/p1')).toEqual(before.project);

  const healRecord = backend.fail('write', /commercial/);
  await expect(remind()).rejects.toThrow('Failed on purpose.');
  healRecord();
  await remind();
  expect(backend.records.list('notification_events', { eventType: 'payment_reminder_sent' })).toHaveLength(1);
  expect(countSteps('payment_reminder_sent')).toBe(1);
  expect(noticeTitles()).toEqual(before.notices);
});

test('a request for a purchase order whose notice failed is written down once', async () => {
  const request = preparePurchaseOrderRequest(bill, '');
  const heal = backend.fail('write', /^client_notifications/);
  await expect(request()).rejects.toThrow('Failed on purpose.');
  heal();
  await request();
  expect(countSteps('po_requested')).toBe(1);
  expect(noticeTitles()).toContain('Action Needed: Submit PO');
});
