import { useLocalSearchParams } from 'expo-router';
import { toRecordId } from '@/values/recordIds';

type Params = Record<string, string | string[]>;

/** A parameter of the page's address, like a filter or a title; empty when it is missing. */
export function useRouteParam(name: string): string {
  const value = useLocalSearchParams<Params>()[name];
  return (Array.isArray(value) ? value[0] : value) ?? '';
}

/** The id of the record in the page's address. Empty when it is blank, given twice or can't be an id. */
export function useRecordId(name: string): string {
  return toRecordId(useLocalSearchParams<Params>()[name]);
}
