import { useLocalSearchParams } from 'expo-router';
import { toRecordId } from '@/values/recordIds';

type Params = Record<string, string | string[]>;

/** What the page's address says under this name, like a filter or a title; empty when it says nothing. */
export function useRouteParam(name: string): string {
  const value = useLocalSearchParams<Params>()[name];
  return (Array.isArray(value) ? value[0] : value) ?? '';
}

/** The id of the record that the page's address names. Empty when it is blank, given twice or can't be an id. */
export function useRecordId(name: string): string {
  return toRecordId(useLocalSearchParams<Params>()[name]);
}
