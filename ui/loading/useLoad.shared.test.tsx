import { router, Stack } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { clearLoadedData } from '@/records/queryClient';
import { useLoad } from '@/ui/loading/useLoad';

test("a covered page reloads on return only if the page above it hasn't loaded the same data in the meantime", async () => {
  const load = jest.fn(async () => 'work');
  const signals: Record<string, () => void> = {};
  const screen = (name: string) => () => {
    useLoad(['shared'], load, {
      live: (reload) => {
        signals[name] = reload;
        return null;
      },
      waitWhileCovered: true,
    });
    return null;
  };
  renderRouter({ _layout: () => <Stack />, index: screen('list'), kit: screen('details') });
  const signal = async (name: string) => {
    await act(async () => jest.advanceTimersByTime(10));
    await act(async () => signals[name]!());
  };
  await act(async () => router.push('/kit'));
  load.mockClear();

  await signal('list');
  expect(load).not.toHaveBeenCalled();
  await signal('details');
  expect(load).toHaveBeenCalledTimes(1);
  await act(async () => router.back());
  expect(load).toHaveBeenCalledTimes(1);

  await act(async () => router.push('/kit'));
  load.mockClear();
  await signal('list');
  await act(async () => router.back());
  expect(load).toHaveBeenCalledTimes(1);
  await act(async () => clearLoadedData());
});
