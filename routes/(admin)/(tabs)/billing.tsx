export { AdminBillingDashboardScreen as default } from '@/screens/admin/billing/AdminBillingDashboardScreen';
