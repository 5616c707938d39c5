import { act, renderHook } from '@testing-library/react-native';
import { useMessageDraft } from '@/screens/staff/shared/messages/useMessageDraft';

test('a draft keeps its id until something in it is different', () => {
  const { result } = renderHook(useMessageDraft);
  act(() => result.current.change({ subject: 'Pump', message: 'It leaks.' }));
  const { id } = result.current.draft;
  act(() => result.current.change({ activityId: '' }));
  expect(result.current.draft.id).toBe(id);
  act(() => result.current.change({ activityId: 'sampling' }));
  expect(result.current.draft.id).not.toBe(id);
});
