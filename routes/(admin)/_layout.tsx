export { AdminLayout as default } from '@/shell/admin/AdminLayout';
export { CrashedScreen as ErrorBoundary } from '@/shell/CrashedScreen';
