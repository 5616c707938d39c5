import { useRoute } from 'expo-router';
import { toRecordId } from '@/values/recordIds';

/**
 * Returns all parameters of the page's URL, exactly as they were sent. The router's own hook would decode them a second time, and
 * turn a "%2F" in a parameter into a slash.
 */
export function useRouteParams(): Readonly<Record<string, unknown>> {
  return { ...useRoute().params };
}

/** Returns a parameter of the page's URL, such as a filter or a title, or an empty string if it is missing. */
export function useRouteParam(name: string): string {
  const value = useRouteParams()[name];
  const first: unknown = Array.isArray(value) ? value[0] : value;
  return typeof first === 'string' ? first : '';
}

/** Returns the id of the record in the page's URL, or an empty string if it is missing, given twice or can't be an id. */
export function useRecordId(name: string): string {
  return toRecordId(useRouteParams()[name]);
}
