/** What every action on a company's members and invites needs. */
export interface ManagedCompany {
  companyId: string;
  companyName: string;
  /** The signed-in administrator. */
  adminUid: string | null;
  mayManage: boolean;
  /** Loads the lists again. Nothing else changes them. */
  reload: () => Promise<void>;
}
