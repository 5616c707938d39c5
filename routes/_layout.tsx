export { RootLayout as default } from '@/screens/root/RootLayout';
export { CrashedScreen as ErrorBoundary } from '@/shell/CrashedScreen';
