import { getCompanyScopedCollectionRows } from '@/company/companyRows';
import type { CompanyRow } from '@/company/companyRows';
import type { CompanyScope } from '@/company/companyScope';
import { awaitsClient, type ConcernLike, findAnswerers } from '@/services/work/concerns/concernRecord';
import { listWords, normalizeEmail, normalizeText } from '@/values/text';

/** A member of the company who can answer a concern. */
export interface Answerer {
  id: string;
  name: string;
  /** Only administrators are told. */
  email: string;
}

/** Who can answer a concern as things stand. Members can't read each other's profiles, so the server says who belongs. */
export async function readAnswerers(concern: ConcernLike, scope: CompanyScope): Promise<Answerer[]> {
  const members: CompanyRow<'company_members'>[] = await getCompanyScopedCollectionRows(
    'company_members',
    scope,
  ).catch((error: unknown) => {
    console.warn('Company members read skipped:', error);
    // Whom a concern names may answer it in any case.
    return [{ id: normalizeText(concern.clientId) }];
  });
  return findAnswerers(concern, members).map(({ id, fullName, email }) => ({
    id,
    name: normalizeText(fullName),
    email: normalizeEmail(email),
  }));
}

/** For those who can't answer themselves. */
export function tellWhoAnswers(concern: ConcernLike, answerers: readonly Answerer[]): string {
  if (answerers.length === 0) {
    return 'Nobody in your company can answer this issue at the moment. Please contact Tavrel.';
  }
  const names = listWords(
    answerers.map(({ name }) => name || 'a colleague'),
    'or',
  );
  return awaitsClient(concern)
    ? `Tavrel awaits the answer of ${names}.`
    : `Only ${names} can reply to this issue.`;
}
