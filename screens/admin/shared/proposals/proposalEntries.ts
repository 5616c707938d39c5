import type { ClientDirectoryEntry } from '@/company/managedAccounts';
import type { ProposalDraft } from '@/services/commercial/requests/newProposal';
import { DEFAULT_REQUEST_TYPE } from '@/services/commercial/requests/requestTypes';
import { firstText, normalizeText } from '@/values/text';

/** Whom a request is proposed to: a company, by one of its people. */
export interface ProposalClientOption {
  clientId: string;
  companyId: string;
  companyName: string;
  clientName: string;
  clientEmail: string;
}

/** An earlier request or project from which a proposal can start. */
export interface PreviousWorkOption {
  id: string;
  source: 'request' | 'project';
  title: string;
  projectType: string;
  description?: string;
  adminScopeSummary?: string;
  adminExecutionPlan?: string;
  recurringReason?: string;
}

/** The form's entries. They have the same names as in a `PreviousWorkOption`. */
export const EMPTY_PROPOSAL = {
  projectType: '',
  title: '',
  description: '',
  adminScopeSummary: '',
  adminExecutionPlan: '',
  recurringReason: '',
};

export type ProposalEntries = typeof EMPTY_PROPOSAL;

/** The person whom a proposal names. */
export function getProposalContact({ uid, fullName, email }: ClientDirectoryEntry) {
  return {
    clientId: uid,
    clientName: firstText(fullName, email, 'Client contact'),
    clientEmail: normalizeText(email),
  };
}

/** One option for each company: of those who are still there its primary contact, or else the first. */
export function toClientOptions(directory: readonly ClientDirectoryEntry[]): ProposalClientOption[] {
  const contacts = new Map<string, ClientDirectoryEntry>();
  const rank = ({ isActive, membershipStatus }: ClientDirectoryEntry) =>
    (isActive === false ? 0 : 2) + (membershipStatus === 'owner' ? 1 : 0);
  for (const entry of directory) {
    const companyId = firstText(entry.companyId, entry.uid);
    const kept = contacts.get(companyId);
    if (!kept || rank(entry) > rank(kept)) contacts.set(companyId, entry);
  }
  const nameOf = (option: ProposalClientOption) => `${option.companyName} ${option.clientName}`;
  return [...contacts]
    .map(([companyId, entry]) => ({
      ...getProposalContact(entry),
      companyId,
      companyName: firstText(entry.companyName, 'Unnamed company'),
    }))
    .sort((one, other) => nameOf(one).localeCompare(nameOf(other)));
}

/** What earlier work says replaces the entries; where it says nothing they stay. */
export function takeFromTemplate(template: PreviousWorkOption): Partial<ProposalEntries> {
  return Object.fromEntries(
    Object.entries(template).filter(([field, text]) => field in EMPTY_PROPOSAL && text),
  );
}

export function toProposalDraft(
  client: ProposalClientOption,
  entries: ProposalEntries,
  template: PreviousWorkOption | undefined,
): ProposalDraft {
  return {
    ...client,
    ...entries,
    projectType: firstText(entries.projectType, DEFAULT_REQUEST_TYPE),
    ...(template && {
      createdFromPrevious: true,
      sourcePreviousRequestId: template.source === 'request' ? template.id : null,
      sourcePreviousProjectId: template.source === 'project' ? template.id : null,
      sourcePreviousTitle: template.title,
      sourcePreviousType: template.source,
    }),
  };
}
