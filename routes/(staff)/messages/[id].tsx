export { StaffMessageThreadScreen as default } from '@/screens/staff/message-thread/StaffMessageThreadScreen';
