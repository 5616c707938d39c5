import { act, renderHook } from '@testing-library/react-native';
import { useSending } from '@/ui/useSending';

test('only unchanged entries are sent again under their id, until they have arrived', async () => {
  const file = new Blob(['a']);
  const ids: string[] = [];
  let isOnline = false;
  const send = async (_entries: object, id: string) => {
    ids.push(id);
    if (!isOnline) throw new Error('No answer');
  };
  const { result } = renderHook(() => useSending(send, () => {}));
  const press = (text: string) => act(() => result.current.run({ text, day: new Date(0), files: [file] }));

  await press('We accept');
  await press('We do not accept');
  isOnline = true;
  await press('We accept');
  await press('We accept');
  const [first, changed, repeat, another] = ids;
  expect(repeat).toBe(first);
  expect(new Set([first, changed, another]).size).toBe(3);
});
