import { renderHook } from '@testing-library/react-native';
import { NavigationContext } from 'expo-router/react-navigation';
import type { ComponentProps, ReactNode } from 'react';
import { confirmAction, notifyAlert } from '@/ui/dialogs/dialogs';
import { leaveAllPages, leavePage, useUnsavedEntries } from '@/ui/forms/unsavedEntries';

jest.mock('@/ui/dialogs/dialogs');

const COVERED = { isFocused: () => false, addListener: () => () => {} } as unknown as ComponentProps<
  typeof NavigationContext
>['value'];
const Covered = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={COVERED}>{children}</NavigationContext>
);

const WAYS_OUT = { page: leavePage, signOut: leaveAllPages };

test.each<[form: string, Parameters<typeof useUnsavedEntries>, way: keyof typeof WAYS_OUT, outcome: string]>([
  ['an untouched form', [false], 'page', 'leaves'],
  ['an action without entries', [false, true], 'page', 'leaves'],
  ['typed entries', [true], 'page', 'asks'],
  ['typed entries', [true], 'signOut', 'asks'],
  ['entries being sent', [true, true], 'page', 'stays'],
  ['entries being sent', [true, true], 'signOut', 'stays'],
  ['typed entries of a covered page', [true], 'page', 'leaves'],
  ['typed entries of a covered page', [true], 'signOut', 'asks'],
])('%s (%j): %s %s', (form, entries, way, outcome) => {
  jest.mocked(confirmAction).mockReset().mockResolvedValue(false);
  jest.mocked(notifyAlert).mockReset();
  renderHook(() => useUnsavedEntries(...entries), {
    wrapper: form.includes('covered') ? Covered : undefined,
  });
  const go = jest.fn();
  WAYS_OUT[way](go);
  const seen = { leaves: go, asks: confirmAction, stays: notifyAlert };
  const called = Object.entries(seen).filter(([, does]) => jest.mocked(does).mock.calls.length > 0);
  expect(called.map(([name]) => name)).toEqual([outcome]);
});
