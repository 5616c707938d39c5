import { fireEvent, render, screen } from '@testing-library/react-native';
import { Modal } from 'react-native';
import { Sheet, type SheetProps } from '@/ui/sheets/Sheet';
import { Text } from '@/ui/Text';

function show(props: Partial<SheetProps>) {
  const onClose = jest.fn();
  render(
    <Sheet visible title="Raise a concern" onClose={onClose} {...props}>
      <Text>What happened?</Text>
    </Sheet>,
  );
  return onClose;
}

const pressBackKey = () => fireEvent(screen.UNSAFE_getByType(Modal), 'requestClose');

test('closes by its button and the back key', () => {
  const onClose = show({});
  screen.getByText('What happened?');
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  pressBackKey();
  expect(onClose).toHaveBeenCalledTimes(2);
});

test.each([
  { closableWhileRunning: false, times: 0 },
  { closableWhileRunning: true, times: 2 },
])('closes during its action only when its caller allows it: %j', ({ closableWhileRunning, times }) => {
  const onClose = show({ running: true, closableWhileRunning });
  fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  pressBackKey();
  expect(onClose).toHaveBeenCalledTimes(times);
});
