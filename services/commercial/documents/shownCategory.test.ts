import { normalizeCategory } from '@/services/commercial/documents/shownCategory';

test.each([
  [{ title: 'Quoted certificate' }, 'quotation'],
  [{ category: 'Report', title: 'About the invoice' }, 'billing'],
  [{ category: 'report', outputLevel: 'general', fileName: 'Invoice 7.pdf' }, 'billing'],
  [{ category: 'report', outputLevel: 'job', title: 'About the invoice' }, 'report'],
  [{ category: 'report', documentPurpose: 'job_report_output', title: 'About the invoice' }, 'report'],
  [{ category: 'other', title: 'Quotation for phase 2' }, 'quotation'],
  [{ category: 'Other Download', type: 'other', source: 'admin_broadcast' }, 'broadcast'],
  [{ title: 'Uncertain' }, 'certificate'],
  [{ category: 'Report', relatedBroadcastId: 'b1' }, 'report'],
  [{ title: 'General news', relatedBroadcastId: 'b1' }, 'broadcast'],
  [{ title: 'Company document' }, 'general'],
  [{}, 'other'],
])('the document %j belongs to the category %s', (record, category) => {
  expect(normalizeCategory(record)).toBe(category);
});
