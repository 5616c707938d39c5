export { ClientLayout as default } from '@/shell/client/ClientLayout';
export { CrashedScreen as ErrorBoundary } from '@/shell/CrashedScreen';
