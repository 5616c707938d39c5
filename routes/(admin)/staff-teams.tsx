export { LegacyStaffTeamsRedirect as default } from '@/screens/admin/staff/LegacyStaffTeamsRedirect';
