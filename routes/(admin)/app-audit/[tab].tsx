export { AdminAppAuditTabScreen as default } from '@/screens/admin/audit/AdminAppAuditTabScreen';
