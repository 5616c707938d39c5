import { router, Stack } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { countOwnWrite } from '@/records/followedRecords';
import { type ReloadOptions, useReloads } from '@/ui/loading/useReloads';

/** Opens a page that uses these options. `renderRouter` installs fake timers. */
function openPage(options: ReloadOptions) {
  const reload = jest.fn();
  const stop = jest.fn();
  let signal = () => {};
  function List() {
    useReloads('list', reload, {
      ...options,
      live: (onChange) => {
        signal = onChange;
        return [stop, null];
      },
    });
    return null;
  }
  const { unmount } = renderRouter({ _layout: () => <Stack />, index: List, kit: () => null });
  return { reload, stop, unmount, signal: () => act(() => signal()) };
}

const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const cover = () => act(async () => router.push('/kit'));
const comeBack = () => act(async () => router.back());

test.each([
  ['first', 50],
  ['last', 250],
] as const)(
  'with debounceFrom "%s", three reported changes cause one reload, %i ms after the third',
  (debounceFrom, rest) => {
    const { reload, signal, stop, unmount } = openPage({ debounceMs: 250, debounceFrom });
    signal();
    wait(100);
    signal();
    wait(100);
    signal();
    wait(rest - 1);
    expect(reload).not.toHaveBeenCalled();
    wait(1);
    expect(reload).toHaveBeenCalledTimes(1);

    signal();
    unmount();
    wait(1000);
    expect(reload).toHaveBeenCalledTimes(1);
    expect(stop).toHaveBeenCalledTimes(1);
  },
);

test('returning to a page reloads it only if something was written on another page', async () => {
  const { reload } = openPage({ reloadAfterWrites: true });
  countOwnWrite();
  await cover();
  await comeBack();
  expect(reload).not.toHaveBeenCalled();
  await cover();
  countOwnWrite();
  await comeBack();
  expect(reload).toHaveBeenCalledTimes(1);
});

test.each([
  { options: {}, signals: 2, away: 61, covered: 2, returned: 2 },
  { options: { waitWhileCovered: true }, signals: 2, away: 1, covered: 0, returned: 1 },
  { options: { waitWhileCovered: true }, signals: 0, away: 61, covered: 0, returned: 0 },
  { options: { reloadOnFocus: true }, signals: 0, away: 59, covered: 0, returned: 0 },
  { options: { reloadOnFocus: true }, signals: 0, away: 61, covered: 0, returned: 1 },
  { options: { reloadOnFocus: true, waitWhileCovered: true }, signals: 2, away: 61, covered: 0, returned: 1 },
])(
  'with $options, a page that is covered for $away s while $signals changes are reported reloads $returned times',
  async ({ options, signals, away, ...loads }) => {
    const { reload, signal } = openPage(options);
    await cover();
    for (let count = 0; count < signals; count += 1) signal();
    jest.setSystemTime(Date.now() + away * 1000);
    expect(reload).toHaveBeenCalledTimes(loads.covered);
    await comeBack();
    expect(reload).toHaveBeenCalledTimes(loads.returned);

    await cover();
    await comeBack();
    expect(reload).toHaveBeenCalledTimes(loads.returned);
  },
);
