import { Stack, router, type Href } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { useOpenPage } from '@/shell/openPage';
import { Tabs } from '@/shell/tabs';
import { Text } from '@/ui/Text';

const PAGES = ['/(tabs)/inbox', '/(tabs)/work', '/visit/1', '/visit/2'];

function Page() {
  const openPage = useOpenPage();
  return (
    <>
      {PAGES.map((page) => (
        <Text key={page} onPress={() => openPage(page as Href)}>
          {page}
        </Text>
      ))}
    </>
  );
}

const begin = (initialUrl: string) =>
  renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/inbox': Page,
      '(tabs)/work': Page,
      'visit/[id]': Page,
    },
    { initialUrl },
  );
const go = (page: string) => act(() => fireEvent.press(screen.getAllByText(page).at(-1)!));

test('a tab opens where it is, from above the tabs and from another one', () => {
  const app = begin('/inbox');
  go('/(tabs)/work');
  go('/visit/1');
  go('/visit/2');
  expect([app.getPathname(), router.canDismiss()]).toEqual(['/visit/2', true]);
  go('/(tabs)/inbox');
  expect([app.getPathname(), router.canDismiss()]).toEqual(['/inbox', false]);
});

test('a page with which the app was opened stays below the tab', () => {
  const app = begin('/visit/1');
  go('/(tabs)/inbox');
  expect([app.getPathname(), router.canDismiss()]).toEqual(['/inbox', true]);
});
