import { firstText, normalizeText } from '@/values/text';

/** Client and company, each once: a project that was activated in the workspace has its company as both. */
export function describeProjectClient(clientName: unknown, companyName: unknown, separator: string): string {
  const names = new Set([firstText(clientName, 'Client'), normalizeText(companyName)]);
  return [...names].filter(Boolean).join(separator);
}
