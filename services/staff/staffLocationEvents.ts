export interface StaffSessionLocationEvent {
  staffId: string;
  staffName: string;
  staffEmail: string;
  action: 'login' | 'logout';
}

/** Checks where a staff member signs in or out. Nothing is recorded yet. */
export function recordStaffSessionLocationEvent(_event: StaffSessionLocationEvent): Promise<null> {
  return Promise.resolve(null);
}
