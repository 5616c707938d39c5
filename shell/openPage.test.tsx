import { Stack, router, type Href } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { useOpenPage } from '@/shell/openPage';
import { Tabs } from '@/shell/tabs';

let open: (page: Href) => void;

function Page() {
  open = useOpenPage();
  return null;
}

test('a tab opens where it is, from above the tabs and from another one', () => {
  const app = renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/inbox': Page,
      '(tabs)/work': Page,
      'visit/[id]': Page,
    },
    { initialUrl: '/inbox' },
  );
  const go = (page: string) => act(() => open(page as Href));
  go('/(tabs)/work');
  go('/visit/1');
  go('/visit/2');
  expect([app.getPathname(), router.canDismiss()]).toEqual(['/visit/2', true]);
  go('/(tabs)/inbox');
  expect([app.getPathname(), router.canDismiss()]).toEqual(['/inbox', false]);
});
