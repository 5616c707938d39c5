import { act, renderHook } from '@testing-library/react-native';

const { useModalTurn } =
  jest.requireActual<typeof import('@/ui/sheets/useModalTurn')>('@/ui/sheets/useModalTurn');

test('a modal waits until the one that just closed has faded out, an open one stays', () => {
  jest.useFakeTimers();
  const turnOf = (wanted: boolean) =>
    renderHook((isWanted: boolean) => useModalTurn(isWanted), { initialProps: wanted });

  const form = turnOf(true);
  const question = turnOf(true);
  expect([form.result.current, question.result.current]).toEqual([true, true]);

  question.rerender(false);
  const next = turnOf(true);
  expect([form.result.current, next.result.current]).toEqual([true, false]);

  act(() => jest.advanceTimersByTime(500));
  expect([form.result.current, next.result.current]).toEqual([true, true]);
});
