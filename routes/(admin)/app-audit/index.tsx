export { AdminAppAuditOverviewScreen as default } from '@/screens/admin/audit/AdminAppAuditOverviewScreen';
