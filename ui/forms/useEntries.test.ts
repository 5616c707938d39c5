import { act, renderHook } from '@testing-library/react-native';
import { Refusal } from '@/session/errors';
import { useEntries } from '@/ui/forms/useEntries';

test('what a failed press may have stored counts as changed, also when it returns to what it was, but not what was refused', () => {
  const { result } = renderHook(() => useEntries({ company: 'Acme', phone: '1' }));
  function pressInVain(error: Error) {
    act(() => result.current.change({ company: 'Acne' }));
    act(() => result.current.noteFailure(error));
    act(() => result.current.change({ company: 'Acme' }));
  }
  pressInVain(new Refusal('A colleague has changed it.'));
  expect(result.current.isChanged).toBe(false);
  pressInVain(new Error('No answer'));
  expect(result.current).toMatchObject({ changed: { company: 'Acme' }, isChanged: true });
  expect(result.current.changed).not.toHaveProperty('phone');
});
