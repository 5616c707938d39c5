import { act, renderHook } from '@testing-library/react-native';
import { useEntries } from '@/ui/forms/useEntries';

test('what a failed press may have stored counts as changed, also when it returns to what it was', () => {
  const { result } = renderHook(() => useEntries({ company: 'Acme', phone: '1' }));
  act(() => result.current.change({ company: 'Acne' }));
  act(() => result.current.noteFailure());
  act(() => result.current.change({ company: 'Acme' }));
  expect(result.current).toMatchObject({ changed: { company: 'Acme' }, isChanged: true });
  expect(result.current.changed).not.toHaveProperty('phone');
});
