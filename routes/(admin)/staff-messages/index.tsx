export { AdminStaffMessagesInboxScreen as default } from '@/screens/admin/staff-messages/AdminStaffMessagesInboxScreen';
