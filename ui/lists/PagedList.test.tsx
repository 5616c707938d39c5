import { fireEvent, render, screen } from '@testing-library/react-native';
import { PagedList, type PagedListProps } from '@/ui/lists/PagedList';
import { Text } from '@/ui/Text';

const projects = Array.from({ length: 25 }, (_, index) => `Project ${index + 1}`);

function show(props: Partial<PagedListProps<string>>) {
  return (
    <PagedList
      items={projects}
      itemsLabel="projects"
      empty={<Text>No projects yet</Text>}
      render={(name) => <Text key={name}>{name}</Text>}
      {...props}
    />
  );
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('the list loads more items and says how many are shown', () => {
  render(show({}));
  screen.getByText('Showing 1-10 of 25 projects');
  expect(screen.queryByText('Show less')).toBeNull();
  press('Load more');
  press('Load more');
  screen.getByText('Showing 1-25 of 25 projects');
  screen.getByText('Project 25');
  expect(screen.queryByText('Load more')).toBeNull();
  press('Show less');
  expect(screen.queryByText('Project 11')).toBeNull();
});

test('the list returns to its first page when the search changes', () => {
  render(show({ resetKey: '' }));
  press('Load more');
  screen.getByText('Showing 1-20 of 25 projects');
  screen.rerender(show({ resetKey: '1' }));
  screen.getByText('Showing 1-10 of 25 projects');
  expect(screen.queryByText('Project 11')).toBeNull();
});

test('the list distinguishes the loading, failed and empty states', () => {
  const onRetry = jest.fn();
  render(show({ items: undefined }));
  screen.getByLabelText('Loading');
  screen.rerender(show({ items: undefined, error: new Error("You're offline."), onRetry }));
  screen.getByText("You're offline.");
  press('Try again');
  expect(onRetry).toHaveBeenCalledTimes(1);
  screen.rerender(show({ items: [] }));
  screen.getByText('No projects yet');
});
