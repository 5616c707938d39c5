import { act, renderHook } from '@testing-library/react-native';
import { getCompanyScope } from '@/company/companyScope';
import type { AppUserProfile } from '@/company/profileRecord';
import { buildQuotationReview } from '@/screens/client/quotation-review/quotationReviewData';
import { useReviewAnswer } from '@/screens/client/quotation-review/useReviewAnswer';
import { notifyAlert } from '@/ui/dialogs/dialogs';

jest.mock('@/ui/dialogs/dialogs', () => ({ notifyAlert: jest.fn() }));

const profile = { role: 'client', clientAccessTier: 'full_access' } as AppUserProfile;
const request = {
  id: 'r1',
  status: 'quotation_sent',
  quotationHistory: [{ sentAt: new Date(), amount: '1' }],
};

test.each([
  ['admin_created', [['Proposal not ready', 'Tavrel has not sent a complete proposal package yet.']], null],
  ['client_created', [], 'reason'],
])('only proposals must be complete before clients can decline them: %s', (requestOrigin, alerts, dialog) => {
  jest.mocked(notifyAlert).mockClear();
  const { result } = renderHook(() =>
    useReviewAnswer({
      quotation: buildQuotationReview({ ...request, requestOrigin }, profile),
      viewer: { account: null, scope: getCompanyScope(profile), profile },
      change: jest.fn(),
      reload: jest.fn(),
    }),
  );
  act(() => result.current.start('declined'));
  expect(jest.mocked(notifyAlert).mock.calls).toEqual(alerts);
  expect(result.current.dialogs.dialog).toBe(dialog);
});
