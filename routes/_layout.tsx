export { RootLayout as default } from '@/shell/RootLayout';
export { CrashedScreen as ErrorBoundary } from '@/shell/CrashedScreen';
