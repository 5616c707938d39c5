import { NotBuiltYet } from '@/ui/NotBuiltYet';

export function StaffAttendanceRemindersScreen() {
  return <NotBuiltYet title="Attendance reminders" />;
}
