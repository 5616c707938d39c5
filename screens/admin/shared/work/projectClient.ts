import { firstText, normalizeText } from '@/values/text';

/**
 * Joins the names of the client and the company. Some projects contain the company's name in both fields, so duplicates are left
 * out.
 */
export function describeProjectClient(clientName: unknown, companyName: unknown, separator: string): string {
  const names = new Set([firstText(clientName, 'Client'), normalizeText(companyName)]);
  return [...names].filter(Boolean).join(separator);
}
