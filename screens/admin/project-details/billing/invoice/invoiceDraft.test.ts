import {
  changeInvoiceDraft,
  type InvoiceDraft,
  openInvoiceDraft,
  prepareGeneration,
  refuseSending,
  toInvoiceDetails,
} from '@/screens/admin/project-details/billing/invoice/invoiceDraft';
import { normalizeProjectBillingCommercialRecord } from '@/services/commercial/billing/projectCommercial';
import { EMPTY_INVOICE_ITEM, setInvoiceItemField } from '@/services/commercial/invoices/invoiceItems';
import { describeInvoice } from '@/services/commercial/invoices/printedInvoice';

const SOURCE = {
  projectId: 'p1',
  projectTitle: 'Soil survey',
  companyName: 'Acme',
  clientName: 'Ann',
  quotationAmount: '1000000',
  requestCode: 'REQ-77',
  cycleLabel: null,
};

const open = (stored: object | null = null) =>
  openInvoiceDraft(SOURCE, normalizeProjectBillingCommercialRecord(stored));

/** The draft with its file, and what that file says. */
function generate(draft: InvoiceDraft) {
  const { prepared, input, says } = prepareGeneration(draft);
  const file = { fileName: 'invoice.pdf', says };
  return { draft: changeInvoiceDraft(draft, { ...prepared, file }), printed: describeInvoice(input) };
}

const type = (draft: InvoiceDraft, fields: Partial<InvoiceDraft['profile']>) =>
  changeInvoiceDraft(draft, { profile: { ...draft.profile, ...fields } });
const setRate = (draft: InvoiceDraft, rate: string) =>
  changeInvoiceDraft(draft, { items: [setInvoiceItemField(draft.items[0]!, 'rate', rate)] });

test('a first invoice begins with what the project and its record know', () => {
  const draft = open({ invoiceDate: '2026-03-05', billingContactEmail: 'pay@acme.example' });
  expect(draft).toMatchObject({
    invoiceNumber: 'KORV-INV-2026-REQ77-01',
    invoiceDueDate: '2026-04-04',
    invoiceAmount: '1000000',
    profile: { billToCompanyName: 'Acme', billToEmail: 'pay@acme.example', invoiceVatRate: '7.5' },
  });
  expect(
    changeInvoiceDraft(draft, { invoiceNumber: ' ', invoiceAmount: '', items: [EMPTY_INVOICE_ITEM()] }),
  ).toMatchObject({
    invoiceNumber: draft.invoiceNumber,
    invoiceAmount: '0',
  });
});

test('record and file ask for the same sum, also after an update and after a change', () => {
  const first = generate(open());
  expect(first.printed.totals.grandTotal).toBe(1_075_000);
  expect(refuseSending(first.draft)).toBeNull();
  const stored = toInvoiceDetails(first.draft);
  expect(stored).toMatchObject({
    invoiceAmount: '1,075,000',
    invoiceProfile: { invoiceVatAmount: '75,000' },
  });

  const update = generate(open(stored));
  expect(toInvoiceDetails(update.draft)).toEqual(stored);

  const dearer = generate(setRate(update.draft, '2000'));
  expect(dearer.printed.amountInWords).toBe('Two Thousand, One Hundred and Fifty Naira Only');
  expect(toInvoiceDetails(dearer.draft)).toMatchObject({
    invoiceAmount: '2,150',
    invoiceProfile: { invoiceGrandTotal: '2,150', invoiceAmountInWords: dearer.printed.amountInWords },
  });
});

test('words of somebody’s own stay, and a blank VAT rate charges nothing anywhere', () => {
  const { draft, printed } = generate(
    type(open(), { invoiceAmountInWords: 'As agreed', invoiceVatRate: '' }),
  );
  expect(printed).toMatchObject({ amountInWords: 'As agreed', totals: { grandTotal: 1_000_000 } });
  expect(open(toInvoiceDetails(setRate(draft, '5'))).profile).toMatchObject({
    invoiceAmountInWords: 'As agreed',
    invoiceVatRate: '0',
  });
});

test.each<[string, (draft: InvoiceDraft) => InvoiceDraft, string | undefined]>([
  ['an item', (draft) => setRate(draft, '5'), 'Invoice PDF out of date'],
  ['the amount', (draft) => ({ ...draft, invoiceAmount: '5' }), 'Invoice PDF out of date'],
  ['the currency', (draft) => ({ ...draft, invoiceCurrency: 'USD' }), 'Invoice PDF out of date'],
  ['the account', (draft) => type(draft, { issuerAccountNumber: '1' }), 'Invoice PDF out of date'],
  ['what is not printed', (draft) => ({ ...type(draft, { billToPhone: '1' }), adminNote: 'Hi' }), undefined],
  [
    'the file, to a picked one',
    (draft) => ({ ...draft, invoiceAmount: '5', file: { fileName: 'a.pdf' } }),
    undefined,
  ],
  ['the due date, to none', (draft) => ({ ...draft, invoiceDueDate: '' }), 'Due date required'],
  ['the file, to none', (draft) => ({ ...draft, file: null }), 'Invoice file required'],
])('sending after a change of %s', (_, change, refusal) => {
  expect(refuseSending(change(generate(open()).draft))?.[0]).toBe(refusal);
});
