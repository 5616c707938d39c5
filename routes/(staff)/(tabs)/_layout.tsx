export { StaffAppShell as default } from '@/shell/staff/StaffAppShell';
