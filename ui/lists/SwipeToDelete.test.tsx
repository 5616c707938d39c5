import { Stack, router, type Href } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { swipeBack } from '@/tests/phone/swipeBack';
import { SwipeToDelete } from '@/ui/lists/SwipeToDelete';

const Card = () => <SwipeToDelete onDelete={() => {}}>{null}</SwipeToDelete>;
const Inbox = () => (
  <>
    <Card />
    <Card />
  </>
);

test('an iPhone leaves a page whose cards can be swiped only by a swipe from its edge', () => {
  const app = renderRouter({
    _layout: () => <Stack />,
    index: () => null,
    inbox: Inbox,
    page: () => null,
  });
  const open = (address: string) => act(() => router.push(address as Href));

  open('/inbox');
  swipeBack('middle');
  expect(app.getPathname()).toBe('/inbox');
  swipeBack('edge');
  expect(app.getPathname()).toBe('/');

  open('/page');
  swipeBack('middle');
  expect(app.getPathname()).toBe('/');
});
