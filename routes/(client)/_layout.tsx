export { ClientLayout as default } from '@/shell/client/ClientLayout';
