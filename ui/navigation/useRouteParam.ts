import { useLocalSearchParams } from 'expo-router';

/** What the page's address says under this name, like the id of its record; empty when it says nothing. */
export function useRouteParam(name: string): string {
  const { [name]: value } = useLocalSearchParams<Record<string, string | string[]>>();
  return (Array.isArray(value) ? value[0] : value) ?? '';
}
