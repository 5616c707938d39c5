import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import '@/tests/appRoutes';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, signInAs } from '@/tests/people';
import * as dialogs from '@/ui/dialogs/dialogs';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await signInAs('admin');
});

test.each([
  ['its page closes', null],
  ['a page that was opened in the meantime stays open', '/staff-messages/other'],
])(
  'once a thread has been deleted, %s',
  async (_, openedPage) => {
    const thread = { staffId: 'staff', subject: 'Pump', message: 'It leaks.', createdAt: new Date() };
    await backend.put({
      'staff_messages/pump': thread,
      'staff_messages/other': { ...thread, subject: 'Keys' },
    });
    let confirm = (_isSure: boolean) => {};
    jest.spyOn(dialogs, 'confirmAction').mockReturnValue(new Promise((resolve) => (confirm = resolve)));
    const app = renderRouter('./routes', { initialUrl: '/staff-messages/pump' });
    // `renderRouter` installs fake timers, but the backend needs real ones.
    jest.useRealTimers();
    fireEvent.press(await screen.findByRole('button', { name: 'Delete thread' }, { timeout: 10_000 }));
    if (openedPage) act(() => router.push(openedPage as never));
    await act(async () => confirm(true));
    await waitFor(() => expect(backend.read('staff_messages/pump')).toBeUndefined());
    await act(() => backend.waitForBackgroundWork());
    await waitFor(() => expect(app.getPathname()).toBe(openedPage ?? '/staff-messages'));
  },
  30_000,
);
