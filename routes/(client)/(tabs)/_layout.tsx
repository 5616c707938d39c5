export { ClientTabsLayout as default } from '@/shell/client/ClientTabsLayout';
