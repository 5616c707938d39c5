import { firstText, normalizeText } from '@/values/text';

/**
 * Joins the names of the client and the company, without repeating a name: projects that were activated in the request workspace
 * store the company's name in both fields.
 */
export function describeProjectClient(clientName: unknown, companyName: unknown, separator: string): string {
  const names = new Set([firstText(clientName, 'Client'), normalizeText(companyName)]);
  return [...names].filter(Boolean).join(separator);
}
