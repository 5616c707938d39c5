import {
  createAdminNotice,
  createStaffNotice,
  dedupeNotifications,
  deleteAllNotificationsForAudience,
  deleteNotification,
  getClientNotificationPriorityRank,
  hideQuotationText,
  markNotificationOpened,
} from '@/services/work/notices/noticeInbox';
import type { NoticeLike } from '@/services/work/notices/noticeRecords';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, COMPANY, signInAs } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
});
afterAll(() => backend.close());

test('a staff member gets, opens and deletes notices', async () => {
  await signInAs('admin');
  const notice = {
    type: 'task',
    actionType: 'task_assigned',
    title: 'New Activity Assigned',
    message: 'Noise survey has been assigned to you.',
    taskId: 't1',
    route: '/(staff)/task-details/t1',
  } as const;
  const [first, second] = await Promise.all([
    createStaffNotice({ ...notice, staffId: 'staff' }),
    createStaffNotice({ ...notice, staffId: 'staff' }),
    createStaffNotice({ ...notice, staffId: 'somebody' }),
  ]);

  await signInAs('staff');
  const read = (id: string) => backend.records.get(`staff_notifications/${id}`)?.data;
  expect(read(first)).toMatchObject({ ...notice, staffId: 'staff', read: false });
  await markNotificationOpened('staff', ` ${first} `);
  expect(read(first)).toMatchObject({ read: true, isRead: true, openedAt: expect.anything() });
  await deleteNotification('staff', first);
  expect(read(first)).toBeUndefined();

  await markNotificationOpened('staff', '');
  await deleteNotification('staff', ' ');
  expect(read(second)).toMatchObject({ read: false });
  await deleteAllNotificationsForAudience('staff', 'staffId', 'staff');
  expect(backend.records.list('staff_notifications').map(({ data }) => data.staffId)).toEqual(['somebody']);
});

test('everything goes only when nobody is named', async () => {
  await signInAs('admin');
  const id = await createAdminNotice({
    type: 'request',
    actionType: 'quotation_approved_by_client',
    title: 'Quotation Approved by Client',
    message: 'Client approved the quotation for "Noise survey".',
    requestId: 'r1',
    companyId: COMPANY,
    route: '/(admin)/requests/r1',
  });
  await expect(deleteAllNotificationsForAudience('admin', 'staffId', ' ')).rejects.toThrow('whose');
  await expect(deleteAllNotificationsForAudience('admin', '', 'staff')).rejects.toThrow('whose');
  expect(backend.records.get(`admin_notifications/${id}`)).not.toBeNull();
  await deleteAllNotificationsForAudience('admin');
  expect(backend.records.list('admin_notifications')).toEqual([]);
});

test('the same notice shows once', () => {
  const start = 'x'.repeat(80);
  const notices: NoticeLike[] = [
    { id: '1', type: 'task', taskId: 't1', title: 'Moved', message: `${start} to Monday` },
    { id: '2', actionType: 'task', relatedTaskId: 't1', title: 'Moved', body: ` ${start} to Friday` },
    { id: '3', type: 'task', taskId: 't1', title: 'moved', message: start },
    { id: '4' },
    { id: '5' },
  ];
  expect(dedupeNotifications(notices).map((notice) => notice.id)).toEqual(['1', '3', '4', '5']);
});

test.each<[rank: number, notice: NoticeLike]>([
  [-50, { type: 'concern_update' }],
  [0, { type: 'concern_update', isRead: true }],
  [-49, { type: 'task_created', actionType: 'open_quotation' }],
  [-48, { type: 'Request_Proposal ' }],
  [4, { type: 'job_status', read: true }],
  [-43, { type: 'birthday' }],
])('%d is the rank of %j', (rank, notice) => {
  expect(getClientNotificationPriorityRank(notice)).toBe(rank);
});

test('amounts are for members of full access', () => {
  const notice = { type: 'quotation', title: 'Quotation Sent', message: 'Amount: NGN 1', requestId: 'r1' };
  const member = { role: 'client', clientAccessTier: 'full_access' };
  expect(hideQuotationText(notice, member)).toBe(notice);
  expect(hideQuotationText({ ...notice, type: 'project' }, null)).toMatchObject({ message: 'Amount: NGN 1' });
  for (const viewer of [
    null,
    { ...member, clientAccessTier: 'restricted_access' },
    { ...member, isActive: false },
  ]) {
    const hidden = hideQuotationText(notice, viewer);
    expect(hidden).toMatchObject({ title: 'Quotation Sent', requestId: 'r1', actionType: 'open_request' });
    expect(JSON.stringify(hidden)).not.toContain('NGN');
  }
});
