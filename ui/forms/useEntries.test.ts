import { act, renderHook } from '@testing-library/react-native';
import type { Edit } from '@/records/edits';
import { Refusal } from '@/records/refusals';
import { useEntries } from '@/ui/forms/useEntries';

test('entries that are reverted after a save without a response still count as changed, but not after a rejected save', async () => {
  const { result } = renderHook(() => useEntries({ company: 'Acme', phone: '1' }));
  const save = (write: (edit: Edit<{ company: string; phone: string }>) => Promise<void>) =>
    act(() => result.current.send(write).catch(() => {}));
  async function failAndRevert(error: Error) {
    act(() => result.current.change({ company: 'Acne' }));
    await save(() => Promise.reject(error));
    act(() => result.current.change({ company: 'Acme' }));
  }
  await failAndRevert(new Refusal('A colleague has changed it.'));
  expect(result.current.isChanged).toBe(false);
  await failAndRevert(new Error('No response'));
  expect(result.current.isChanged).toBe(true);
  const write = jest.fn(async () => {});
  await save(write);
  expect(write).toHaveBeenCalledWith({
    entries: { company: 'Acme', phone: '1' },
    known: [{ company: 'Acme', phone: '1' }, { company: 'Acne' }],
  });
  expect(result.current.isChanged).toBe(false);
});
