/** The pages that open from notices and audit events about staff. */
export const STAFF_ROUTES = {
  workspace: '/(admin)/(tabs)/staff',
  adminThread: (id: string) => `/(admin)/staff-messages/${id}`,
  dashboard: '/(staff)/dashboard',
  reminders: '/(staff)/attendance-reminders',
  ownThread: (id: string) => `/(staff)/messages/${id}`,
};
