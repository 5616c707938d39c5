import type { CompanyMember } from '@/company/members';

/** What every action on a company's members and invites needs. */
export interface ManagedCompany {
  companyId: string;
  companyName: string;
  /** The signed-in administrator. */
  adminUid: string | null;
  mayManage: boolean;
  /** What to say before this member goes or loses full access. Empty while a colleague can answer for the company. */
  tellLoss: (member: CompanyMember) => Promise<string>;
  /** Loads the lists again. Nothing else changes them. */
  reload: () => Promise<void>;
}
