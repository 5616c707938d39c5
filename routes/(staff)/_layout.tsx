export { StaffLayout as default } from '@/shell/staff/StaffLayout';
export { CrashedScreen as ErrorBoundary } from '@/shell/CrashedScreen';
