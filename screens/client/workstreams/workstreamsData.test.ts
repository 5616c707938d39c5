import { toScheduleItem } from '@/screens/client/workstreams/scheduleItems';
import {
  findActivities,
  findWorkstreams,
  getLinkedWorkstreamId,
  relateActivities,
  type WorkstreamLink,
} from '@/screens/client/workstreams/workstreamsData';
import { WORKSTREAM_CATALOG } from '@/services/commercial/requests/requestTypes';
import { inDays } from '@/tests/days';

const AIR = 'air-quality-studies';
const NO_LINK: WorkstreamLink = { query: '', service: '' };

const activities = relateActivities(
  [
    { id: 'done', title: 'Stack Emission Monitoring, boiler', scheduledDate: inDays(-9), status: 'done' },
    { id: 'undated', title: 'Audit' },
    { id: 'afternoon', category: 'Air Quality Studies', scheduledDate: inDays(2), scheduledTime: '14:30' },
    { id: 'morning', scheduledFor: inDays(2), status: 'in_progress' },
    { id: 'in review', title: 'Boiler', scheduledDate: inDays(-1), executionStatus: 'submitted_for_review' },
  ].map(toScheduleItem),
);

test('activities stand by day and time, completed ones last, with a status that knows no review', () => {
  expect(activities.map(({ item }) => `${item.id}: ${item.status}`)).toEqual([
    'in review: overdue',
    'morning: scheduled',
    'afternoon: scheduled',
    'undated: scheduled',
    'done: completed',
  ]);
});

test.each<[workstream: string, term: string, ids: string[]]>([
  [AIR, '', ['afternoon', 'done']],
  [AIR, ' BOILER', ['done']],
  // Its title, "Audit", is contained in that workstream's subtitle.
  ['environmental-studies', '', ['undated']],
  ['unknown', 'boiler', ['in review', 'done']],
])('in %s, "%s" finds %j', (workstream, term, ids) => {
  expect(findActivities(activities, workstream, term).map(({ item }) => item.id)).toEqual(ids);
});

test.each<[selected: string, search: string, link: Partial<WorkstreamLink>, ids: string[]]>([
  ['all', 'flare', {}, [AIR]],
  ['all', 'xyz', {}, WORKSTREAM_CATALOG.map(({ id }) => id)],
  ['all', 'xyz', { query: 'flare' }, [AIR]],
  [AIR, 'landfill', {}, [AIR]],
  ['unknown', '', {}, []],
])('with %s chosen, "%s" and the link %j the catalogue shows %j', (selected, search, link, ids) => {
  expect(findWorkstreams(selected, search, { ...NO_LINK, ...link }).map(({ id }) => id)).toEqual(ids);
});

test('a link chooses the workstream of its service, unless it has a focus', () => {
  const link = { query: 'landfill', service: 'flare' };
  expect([link, { ...link, focus: '' }, NO_LINK].map(getLinkedWorkstreamId)).toEqual([AIR, 'all', 'all']);
});
