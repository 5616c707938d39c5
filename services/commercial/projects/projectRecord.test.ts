import {
  getClientProjectStatus,
  getProjectTitle,
  isClientProjectActive,
  normalizeProject,
} from '@/services/commercial/projects/projectRecord';
import { formatShortDate } from '@/values/dateLabels';

test.each([
  [{}, 'Untitled Project', 'active', true],
  [{ title: ' ', requestTitle: ' Air audit ' }, 'Air audit', 'active', true],
  [{ title: 'Soil', projectStatus: '', status: ' Completed' }, 'Soil', 'completed', false],
  [{ title: 'Soil', projectStatus: 'overdue', status: 'completed' }, 'Soil', 'overdue', true],
  [{ title: 'Soil', status: 'archived' }, 'Soil', 'archived', false],
  [{ title: 'Soil', status: 'Canceled' }, 'Soil', 'cancelled', false],
])('%j is shown as "%s", %s', (stored, title, status, isActive) => {
  for (const project of [stored, normalizeProject(stored)]) {
    expect(getProjectTitle(project)).toBe(title);
    expect(getClientProjectStatus(project)).toBe(status);
    expect(isClientProjectActive(project)).toBe(isActive);
  }
});

test('a project from before there were companies and bills is read like any other', () => {
  const project = normalizeProject({ clientId: 'ann', quotationAmount: 0, title: 'Audit', requestId: 'r1' });
  expect(project).toMatchObject({
    companyId: '',
    clientId: 'ann',
    quotationAmount: '0',
    quotationCurrency: 'NGN',
    billing: null,
    projectReports: [],
    completionHistory: [],
    generatedCycleCount: 0,
  });
});

test('the next renewal is the same day whether it is stored as a text or as a moment', () => {
  const days = ['2026-06-01', new Date(2026, 5, 1, 12)].map(
    (nextRecurringRunAt) => normalizeProject({ nextRecurringRunAt }).nextRecurringRunAt,
  );
  expect(days.map(formatShortDate)).toEqual(['01 Jun 2026', '01 Jun 2026']);
});
