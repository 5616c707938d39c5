import { act, renderHook } from '@testing-library/react-native';
import { useNewWork } from '@/screens/admin/shared/work/useNewWork';

jest.mock('@/screens/admin/shared/work/useWorkCheck', () => ({ useWorkCheck: () => () => true }));

const EMPTY = { title: '' };

test('entries keep their id through a closing, until the page lists their record', () => {
  const { result, rerender } = renderHook((listed: { id: string }[]) => useNewWork(EMPTY, listed), {
    initialProps: [],
  });
  act(() => result.current.open());
  act(() => result.current.change({ title: 'Sampling' }));
  const { id } = result.current;
  act(() => result.current.close());
  act(() => result.current.open());
  expect(result.current).toMatchObject({ isOpen: true, id, entries: { title: 'Sampling' } });

  rerender([{ id }]);
  expect(result.current.id).toBe(id);
  act(() => result.current.close());
  act(() => result.current.open());
  expect(result.current.entries).toBe(EMPTY);
  expect(result.current.id).not.toBe(id);
});
