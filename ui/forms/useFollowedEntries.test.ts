import { act, renderHook } from '@testing-library/react-native';
import { useFollowedEntries } from '@/ui/forms/useFollowedEntries';

test('a changed field remembers what it stood over, and the others follow the record', () => {
  const { result, rerender } = renderHook(useFollowedEntries<{ title: string; notes: string }>, {
    initialProps: { title: 'Air', notes: '' },
  });
  act(() => result.current.change({ title: 'S' }));
  rerender({ title: 'Water', notes: 'Ring twice.' });
  act(() => result.current.change({ title: 'Soil' }));
  expect(result.current).toMatchObject({
    entries: { title: 'Soil', notes: 'Ring twice.' },
    changed: { title: 'Soil' },
    shown: { title: 'Air', notes: 'Ring twice.' },
  });
});

test('what the record says by now follows it again, though the press that stored it seemed to fail', async () => {
  const { result, rerender } = renderHook(useFollowedEntries<{ note: string }>, {
    initialProps: { note: '' },
  });
  act(() => result.current.change({ note: 'Point 4 is missing. ' }));
  await act(() => result.current.send(() => Promise.reject(new Error('No answer'))).catch(() => {}));
  expect(result.current.changed).toEqual({ note: 'Point 4 is missing. ' });
  rerender({ note: 'Point 4 is missing.' });
  rerender({ note: '' });
  expect(result.current).toMatchObject({ entries: { note: '' }, isChanged: false });
});

test('what a failed press may have stored counts as changed only where he has touched it', async () => {
  const { result, rerender } = renderHook(useFollowedEntries<{ title: string; notes: string }>, {
    initialProps: { title: 'Air', notes: '' },
  });
  act(() => result.current.change({ notes: 'Ring twice.' }));
  const sent = { title: 'Soil', notes: 'Ring twice.' };
  await act(() => result.current.send(() => Promise.reject(new Error('No answer')), sent).catch(() => {}));
  act(() => result.current.change({ notes: '' }));
  rerender({ title: 'Water', notes: '' });
  expect(result.current.changed).toEqual({ notes: '' });
});

test.each<[what: string, typed: string | null, stored: string[], shown: string]>([
  ['an untouched entry follows', null, ['Second'], 'Second'],
  ['so does one that only got a space', 'First ', ['Second'], 'Second'],
  ['that space stays while nothing else happens', 'First ', ['First'], 'First '],
  ['a touched one stays', 'Mine', ['Second', 'Third'], 'Mine'],
  ['an emptied one too', '', ['Second'], ''],
  ['once it is stored it follows again', 'Mine', ['Mine', 'Third'], 'Third'],
])('%s', (_, typed, stored, shown) => {
  const { result, rerender } = renderHook(useFollowedEntries<{ text: string }>, {
    initialProps: { text: 'First' },
  });
  if (typed !== null) act(() => result.current.change({ text: typed }));
  for (const text of stored) rerender({ text });
  expect(result.current.entries.text).toBe(shown);
});
