export { AdminIndexRedirect as default } from '@/shell/admin/AdminIndexRedirect';
