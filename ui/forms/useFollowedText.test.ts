import { act, renderHook } from '@testing-library/react-native';
import { useFollowedText } from '@/ui/forms/useFollowedText';

test.each<[what: string, typed: string | null, stored: string[], shown: string]>([
  ['an untouched entry follows', null, ['Second'], 'Second'],
  ['so does one that only got a space', 'First ', ['Second'], 'Second'],
  ['that space stays while nothing else happens', 'First ', ['First'], 'First '],
  ['a touched one stays', 'Mine', ['Second', 'Third'], 'Mine'],
  ['an emptied one too', '', ['Second'], ''],
  ['once it is stored it follows again', 'Mine', ['Mine', 'Third'], 'Third'],
])('%s', (_, typed, stored, shown) => {
  const { result, rerender } = renderHook(useFollowedText, { initialProps: 'First' });
  if (typed !== null) act(() => result.current.set(typed));
  for (const text of stored) rerender(text);
  expect(result.current.value).toBe(shown);
});
