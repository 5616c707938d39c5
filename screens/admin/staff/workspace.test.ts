import { buildAttendanceCsv } from '@/screens/admin/staff/attendance/attendanceCsv';
import { buildAttendanceTable, indexByStaff } from '@/screens/admin/staff/attendance/attendanceTable';
import { buildCalendarWeeks, countTeamDay, filterCards } from '@/screens/admin/staff/calendar/calendarData';
import { toPolicyEntries, toPolicyToSave } from '@/screens/admin/staff/policy/policyEntries';
import { buildAttendanceProfile } from '@/screens/admin/staff/profile/profileData';
import { toggleMember, toTeamFormEntries, toTeamToSave } from '@/screens/admin/staff/teams/teamEntries';
import { listOpenActivities, shareOutWork, type WorkShare } from '@/screens/admin/staff/work/workload';
import { buildAttendanceMonthDays } from '@/services/staff/attendance/attendanceCalendar';
import { cleanAttendanceRecord } from '@/services/staff/attendance/attendanceRecord';
import { getDefaultAttendancePolicy } from '@/services/staff/policy/attendancePolicy';
import { cleanTeam, describeTeam } from '@/services/staff/teams/teamRecord';

const now = new Date(2026, 2, 4, 12);
const member = (id: string) => ({ id, displayName: id.toUpperCase(), email: null, isActive: true });
const [ann, bob] = [member('ann'), member('bob')];
const policy = getDefaultAttendancePolicy();
const team = cleanTeam({ id: 'field', name: 'Field', staffIds: ['ann', 'bob'] });

describe('the workload', () => {
  const open = listOpenActivities(
    [
      { id: 'undated', assignedStaffIds: ['ann'], executionStatus: 'submitted_for_review' },
      { id: 'next', assignedStaffId: 'ann', scheduledDate: new Date(2026, 2, 9) },
      { id: 'late', assignedStaffId: 'ann', assignedTeamId: 'field', scheduledDate: new Date(2026, 2, 2) },
      { id: 'led', teamLeadId: 'bob' },
      { id: 'done', assignedStaffId: 'ann', executionStatus: 'approved_completed' },
    ],
    now,
  );
  const idsOf = (share?: WorkShare) => share?.tasks.map(({ id }) => id);

  test('counts an activity once for everybody it reaches, the late ones first', () => {
    const { byStaff, byTeam } = shareOutWork([ann, bob], [team], open);
    expect(idsOf(byStaff.get('ann'))).toEqual(['late', 'next', 'undated']);
    expect(byStaff.get('ann')).toMatchObject({ overdueCount: 1, reviewCount: 1 });
    expect([idsOf(byStaff.get('bob')), idsOf(byTeam.get('field'))]).toEqual([['late'], ['late']]);
  });

  test('of a deactivated team stays only with those whom it names', () => {
    const { byStaff } = shareOutWork([ann, bob], [], open);
    expect([byStaff.get('ann')?.overdueCount, byStaff.get('bob')?.overdueCount]).toEqual([1, 0]);
  });
});

describe('a team that is saved', () => {
  test('is led by the first one chosen, under his own name', () => {
    const entries = ['bob', 'ann'].reduce(toggleMember, toTeamFormEntries(null));
    expect(toTeamToSave(entries, [ann, bob])).toMatchObject({
      teamLeadId: 'bob',
      teamLeadName: 'BOB',
      staffNames: ['ANN', 'BOB'],
    });
    expect(toTeamToSave(toggleMember(entries, 'bob'), [ann, bob]).teamLeadName).toBe('ANN');
  });

  test('keeps the name of a lead who has left', () => {
    const led = cleanTeam({ ...team, staffIds: ['zed', 'ann'], teamLeadId: 'zed', teamLeadName: 'Zed' });
    expect(describeTeam(toTeamToSave(toTeamFormEntries(led), [ann, bob])).teamLeadName).toBe('Zed');
  });
});

test.each([
  [
    { expectedStartTime: '9:05', clockInGraceMinutes: '2000' },
    { expectedStartTime: '09:05', clockInGraceMinutes: 1440 },
  ],
  [{ clockOutGraceMinutes: '' }, { clockOutGraceMinutes: 0 }],
  [{ latitude: '6,45', radiusMeters: '10' }, { officeLocation: { latitude: 6.45, radiusMeters: 25 } }],
  [
    { radiusMeters: '1,000', longitude: '3,470' },
    { officeLocation: { radiusMeters: 1000, longitude: 3.47 } },
  ],
  [
    { reminderLeadMinutes: '1.200', clockInGraceMinutes: '7,5' },
    { reminderLeadMinutes: 1200, clockInGraceMinutes: 8 },
  ],
  [{ radiusMeters: '' }, { officeLocation: { radiusMeters: 150 } }],
  [{ latitude: ' ' }, { officeLocation: null }],
  [{ isOfficeActive: false }, { officeLocation: { isActive: false } }],
])('the policy stores %j as %j', (typed, stored) => {
  expect(toPolicyToSave({ ...toPolicyEntries(policy), ...typed }, policy)).toMatchObject(stored);
});

describe('a month of attendance', () => {
  const who = (staffId: string, dayKey: string) => ({ staffId, dayKey });
  const day = (staffId: string, dayKey: string, fields: object) =>
    cleanAttendanceRecord({ id: `${staffId}_${dayKey}`, ...fields, ...who(staffId, dayKey) });
  const worked = (dayKey: string) => ({ clockInAt: `${dayKey}T09:00`, clockOutAt: `${dayKey}T17:00` });
  const rows = [
    day('ann', '2026-03-02', {
      ...worked('2026-03-02'),
      issueTags: ['no_issue'],
      clockOutNote: '=1+1, "done"',
    }),
    day('ann', '2026-03-04', { clockInAt: '2026-03-04T09:00' }),
    day('bob', '2026-03-02', { attendanceFollowUpStatus: 'resolved', adminResolutionStatus: 'rejected' }),
    day('left', '2026-03-03', { attendanceFollowUpStatus: 'explanation_requested' }),
  ];
  const month = { rows, monthKey: '2026-03', now, policy };
  const table = buildAttendanceTable({ ...month, staffMembers: [ann, bob] });

  test('asks for a review of absences that nobody has settled, the latest first', () => {
    expect(table.needsReviewItems.map(({ staff, day: { label } }) => `${staff.id} ${label}`)).toEqual([
      'bob 4',
      'ann 3',
      'bob 3',
    ]);
    expect(countTeamDay(table, table.monthDays[1]!)).toEqual({ present: 1, absent: 1, toReview: 0 });
    expect(table.openFollowUpCount).toBe(1);
  });

  test('calls nobody absent today before today has been read', () => {
    expect(filterCards(table.cards, 'absent', { now, policy, records: undefined })).toBeUndefined();
    const records = indexByStaff(rows.slice(1, 2));
    expect(filterCards(table.cards, 'absent', { now, policy, records })?.map(({ staff }) => staff)).toEqual([
      bob,
    ]);
  });

  test("opens a profile on the latest issue, which an ordinary clock-out isn't", () => {
    const { issues, defaultDay } = buildAttendanceProfile(ann, month);
    expect([issues.length, defaultDay?.day.dayKey]).toEqual([1, '2026-03-03']);
  });

  test('is exported day by day, with nothing that a spreadsheet would run', () => {
    const [head, ...days] = buildAttendanceCsv(table).split('\n');
    expect([head?.split(',').length, days.length]).toEqual([21, 62]);
    expect(days[1]).toContain(`8h,No,No,No,No,No,"'=1+1, ""done""",no_issue`);
    expect(days[2]).toBe(
      'ANN,,2026-03-03,Absent,,,No location captured,,No location captured,,,No,No,No,Yes,No,,,,,',
    );
  });

  test.each([
    ['2026-03', 6, 6],
    ['2027-02', 0, 4],
  ])('%s opens with %i blank cells and has %i rows', (monthKey, blanks, weeks) => {
    const grid = buildCalendarWeeks(buildAttendanceMonthDays(monthKey));
    expect([grid[0]?.findIndex(Boolean), grid.length]).toEqual([blanks, weeks]);
  });
});
