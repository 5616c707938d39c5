export { StaffMessagesScreen as default } from '@/screens/staff/messages/StaffMessagesScreen';
