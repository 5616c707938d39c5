export { AdminTaskManagerRedirectScreen as default } from '@/shell/admin/AdminTaskManagerRedirectScreen';
