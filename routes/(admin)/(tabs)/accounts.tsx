export { AccountControlScreen as default } from '@/screens/admin/accounts/AccountControlScreen';
