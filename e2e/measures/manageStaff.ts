import type { Fields } from '@/backend/records';
import { putRecords } from '@/e2e/bench/copies';
import { writeFiveYears } from '@/e2e/bench/fiveYears';
import { inBrowser } from '@/e2e/bench/inBrowser';
import { measurePageOpening } from '@/e2e/bench/pages';
import { measureTyping, measurePresses } from '@/e2e/bench/presses';
import {
  buildAttendanceMonthDays,
  getAttendanceDayKey,
  getAttendanceMonthKey,
} from '@/services/staff/attendance/attendanceCalendar';

export default inBrowser(async ({ backend, open }) => {
  await writeFiveYears(backend);
  const monthKey = getAttendanceMonthKey();
  const staff = backend.records.list('users').filter(({ data }) => data.role === 'staff');
  await putRecords(
    backend.records,
    staff.flatMap(({ id }) =>
      buildAttendanceMonthDays(monthKey).map(({ dayKey }): [string, Fields] => [
        `staff_attendance/${id}_${dayKey}`,
        {
          staffId: id,
          dayKey,
          monthKey,
          clockInAt: new Date(`${dayKey}T08:55`),
          clockOutAt: new Date(`${dayKey}T17:05`),
        },
      ]),
    ),
  );
  const page = await open('/admin-access', { as: 'superAdmin', window: 'wide' });
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).first();
  const opening = await measurePageOpening('The staff roster with its workload, after five years', {
    as: 'superAdmin',
    from: '/admin-access',
    press: page.getByRole('link', { name: 'Manage Staff' }),
    until: /Active work: \d/,
    reads: [
      { collection: 'users', where: [['role', '==', 'staff']] },
      'staff_teams',
      'project_schedules',
      { collection: 'staff_attendance', where: [['monthKey', '==', monthKey]] },
      { collection: 'staff_attendance', where: [['dayKey', '==', getAttendanceDayKey()]] },
      { record: 'app_settings/attendance_policy' },
    ],
    runs: 2,
  });
  const sections = await measurePresses(
    'Opening another section',
    ['Teams', 'Attendance', 'Staff roster', 'Attendance', 'Teams'].map(button),
  );
  const name = await measureTyping(
    "Typing a letter of a team's name",
    page.getByPlaceholder('Team name'),
    'Coastal',
  );
  await button('Attendance').click();
  await button(/Completion: /).click();
  await button('Trend').click();
  const note = await measureTyping(
    'Typing a letter of a follow-up note',
    page.getByLabel('Follow-up note'),
    'On leave',
  );
  return [...opening, sections, name, note];
});
