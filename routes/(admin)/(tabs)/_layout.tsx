export { AdminTabsLayout as default } from '@/shell/admin/AdminTabsLayout';
