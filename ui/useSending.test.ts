import { act, renderHook } from '@testing-library/react-native';
import { useSending } from '@/ui/useSending';

test('only entries that are unchanged since the last press are sent again under their id, until they have arrived', async () => {
  const file = new Blob(['a']);
  const ids: string[] = [];
  let earlier: string[] = [];
  let isOnline = false;
  const send = async (_entries: object, id: string, earlierIds: string[]) => {
    ids.push(id);
    earlier = earlierIds;
    if (!isOnline) throw new Error('No answer');
  };
  const { result } = renderHook(() => useSending(send, () => {}));
  const press = (text: string) => act(() => result.current.run({ text, day: new Date(0), files: [file] }));

  await press('We accept');
  await press('We do not accept');
  await press('We accept');
  isOnline = true;
  await press('We accept');
  const [first, changed, back, repeat] = ids;
  expect(repeat).toBe(back);
  expect(new Set(ids).size).toBe(3);
  expect(earlier).toEqual([first, changed]);
  await press('We accept');
  expect(ids.at(-1)).not.toBe(repeat);
});
