import { render, screen } from '@testing-library/react-native';
import { Conversation } from '@/ui/chat/Conversation';
import { ThreadRow } from '@/ui/chat/ThreadRow';

test('a long subject is cut off in lists, never within an emoji, and shown in full in its thread', () => {
  const start = 'The drain overflows. '.repeat(8).slice(0, 158);
  const subject = `${start}🌧 Please send somebody.`;
  render(
    <ThreadRow subject={subject} preview="See above" time="9:40">
      {null}
    </ThreadRow>,
  );
  expect(screen.getByText(/^The drain/)).toHaveTextContent(`${start.trimEnd()}…`);

  render(
    <Conversation threadId="t1" subject={subject} entries={[]} itemsLabel="messages" render={() => null} />,
  );
  expect(screen.getByText(subject)).toBeTruthy();
});
