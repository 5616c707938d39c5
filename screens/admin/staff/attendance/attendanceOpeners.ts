import type { AttendanceDayDetail } from '@/screens/admin/staff/attendance/attendanceTable';
import type { StaffOption } from '@/services/work/activities/activityReads';

/** The two sheets that the attendance views lead to. */
export interface AttendanceOpeners {
  onOpenProfile: (staff: StaffOption) => void;
  onOpenDay: (detail: AttendanceDayDetail) => void;
}
