import { useLocalSearchParams } from 'expo-router';

/** The id of the record that the page's address names; empty when it names none. */
export function useRouteId(): string {
  const { id } = useLocalSearchParams<{ id?: string | string[] }>();
  return (Array.isArray(id) ? id[0] : id) ?? '';
}
