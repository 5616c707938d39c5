import { Timestamp } from 'firebase/firestore';
import {
  buildScheduledDateTime,
  daysFromNow,
  formatMoney,
  formatTaskSchedule,
  getDaysLabel,
  isProjectScheduleTask,
  normalizeStatusValue,
  normalizeTaskTimeInput,
  sortJobsByOrder,
  sortTasksBySchedule,
  toDate,
  toDateKey,
} from '@/services/work/values';

const noon = new Date(2026, 2, 5, 12);

test('stored times are read whatever their form', () => {
  const seconds = noon.getTime() / 1000;
  for (const stored of [
    noon,
    Timestamp.fromDate(noon),
    { seconds, nanoseconds: 9 },
    seconds * 1000,
    noon.toISOString(),
  ]) {
    expect(toDate(stored)).toEqual(noon);
  }
  for (const stored of [null, undefined, false, 0, '', 'soon', {}, { seconds: '1' }, true]) {
    expect(toDate(stored)).toBeNull();
    expect(toDateKey(stored)).toBe('');
  }
});

test.each(['In Progress', ' in-progress', 'IN - PROGRESS', 'in_progress'])('%j is one status', (status) => {
  expect(normalizeStatusValue(status)).toBe('in_progress');
});

test.each([
  ['10am', '10:00 AM'],
  ['12 AM', '12:00 AM'],
  [' 12:30 pm ', '12:30 PM'],
  ['0:05', '12:05 AM'],
  ['07:45', '7:45 AM'],
  ['23:59', '11:59 PM'],
  ['', '10:00 AM'],
  // No times: they stay as typed and can't be planned.
  ['13 PM', null],
  ['0 AM', null],
  ['7:5 PM', null],
  ['24:00', null],
  ['after lunch', null],
])('the time %j is stored as %s', (typed, label) => {
  expect(normalizeTaskTimeInput(typed)).toBe(label ?? typed);
  expect(buildScheduledDateTime('2026-03-05', typed)).toEqual(
    label === null ? null : new Date(`2026-03-05 ${label}`),
  );
});

test.each(['2026-02-30', '2026-3-28', '2026-13-01', ''])('%j is no day', (day) => {
  expect(buildScheduledDateTime(day, '9am')).toBeNull();
});

test('an activity shows its own time, else that of its date, else the default', () => {
  const midnight = new Date(2026, 2, 5);
  const timeOf = (task: object, options = {}) => formatTaskSchedule(task, options).timeLabel;
  expect(timeOf({ scheduledTime: ' after lunch ', scheduledDate: noon })).toBe('after lunch');
  expect(timeOf({ scheduledFor: noon })).toMatch(/^12:00/);
  expect(timeOf({ scheduledDate: midnight })).toBe('10:00 AM');
  expect(timeOf({ scheduledDate: midnight }, { showDefaultLabelSuffix: true })).toBe('10:00 AM (default)');
  expect(formatTaskSchedule({})).toEqual({
    dateLabel: 'No date',
    timeLabel: '10:00 AM',
    combinedLabel: 'No date • 10:00 AM',
  });
});

// In many places the clocks change between these days.
test.each([
  [new Date(2026, 2, 28, 23, 59), -1, '1 day overdue'],
  [new Date(2026, 2, 29, 0, 0), 0, 'Today'],
  [new Date(2026, 2, 30, 0, 0), 1, '1 day left'],
  [new Date(2026, 9, 26, 3, 0), 211, '211 days left'],
  [new Date(2026, 0, 1, 23, 0), -87, '87 days overdue'],
  [null, null, 'No schedule'],
])('%s is %s days from 29 March', (day, days, label) => {
  for (const now of [new Date(2026, 2, 29, 0, 1), new Date(2026, 2, 29, 23, 59)]) {
    expect(daysFromNow(day, now)).toBe(days);
    expect(getDaysLabel(day, now)).toBe(label);
  }
});

test('work is ordered by plan, then by title, and what has no place comes last', () => {
  const titles = (rows: { title: string }[]) => rows.map((row) => row.title).join(' ');
  const tasks = [
    { title: 'undated' },
    { title: 'b', scheduledDate: noon },
    { title: 'a', scheduledFor: Timestamp.fromDate(noon) },
    { title: 'first', scheduledDate: new Date(2026, 2, 5, 9) },
    { title: 'also undated' },
  ];
  expect(titles(sortTasksBySchedule(tasks))).toBe('first a b also undated undated');
  const jobs = [
    { title: 'text', sortOrder: '1' },
    { title: 'two', sortOrder: 2 },
    { title: 'one', sortOrder: 1 },
  ];
  expect(titles(sortJobsByOrder(jobs))).toBe('one two text');
});

test.each([
  [{ scheduleType: ' JOB ', jobId: 'j' }, false],
  [{ scopeSummary: 'Whole project' }, false],
  [{ targetCompletionDate: noon }, false],
  [{ scopeSummary: 'Of this work', jobId: 'j' }, true],
  [{ scopeSummary: 'Of this day', scheduledDate: noon }, true],
  [{ estimatedCost: ' ' }, true],
  [null, false],
])('whether %j is an activity: %s', (row, expected) => {
  expect(isProjectScheduleTask(row)).toBe(expected);
});

test.each([
  ['1,250,000', undefined, /^(NGN|₦)\s?1,250,000$/],
  [0, 'USD', /^\$0$/],
  ['about 5', 'NGN', /^NGN about 5$/],
  [12.5, 'naira', /^naira 12.5$/],
  ['', 'NGN', /^Quotation not available$/],
])('%j in %s reads as money', (amount, currency, expected) => {
  expect(formatMoney(amount, currency)).toMatch(expected);
});
