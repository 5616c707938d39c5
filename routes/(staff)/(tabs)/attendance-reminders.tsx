export { StaffAttendanceRemindersScreen as default } from '@/screens/staff/attendance-reminders/StaffAttendanceRemindersScreen';
