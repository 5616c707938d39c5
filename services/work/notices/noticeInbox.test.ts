import { writeAdminNotice, writeStaffNotice } from '@/services/work/notices/createNotice';
import {
  deleteAllNotificationsForAudience,
  deleteNotification,
  markNotificationOpened,
} from '@/services/work/notices/noticeInbox';
import { commitWrites } from '@/session/writes';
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
  const [first, second] = ['first', 'second'];
  await commitWrites((batch) => {
    writeStaffNotice(batch, { ...notice, staffId: 'staff' }, first);
    writeStaffNotice(batch, { ...notice, staffId: 'staff' }, second);
    writeStaffNotice(batch, { ...notice, staffId: 'somebody' });
  });

  await signInAs('staff');
  const read = (id: string) => backend.read(`staff_notifications/${id}`);
  expect(read(first)).toMatchObject({ ...notice, staffId: 'staff', read: false });
  await markNotificationOpened('staff', ` ${first} `);
  expect(read(first)).toMatchObject({ read: true, isRead: true, openedAt: expect.anything() });
  await deleteNotification('staff', first);
  expect(read(first)).toBeUndefined();
  // Another page still shows it.
  await markNotificationOpened('staff', first);

  await markNotificationOpened('staff', '');
  await deleteNotification('staff', ' ');
  expect(read(second)).toMatchObject({ read: false });
  await deleteAllNotificationsForAudience('staff', 'staffId', 'staff');
  expect(backend.records.list('staff_notifications').map(({ data }) => data.staffId)).toEqual(['somebody']);
});

test('everything goes only when nobody is named', async () => {
  await signInAs('admin');
  const id = 'news';
  const notice = {
    type: 'request',
    actionType: 'quotation_approved_by_client',
    title: 'Quotation Approved by Client',
    message: 'Client approved the quotation for "Noise survey".',
    requestId: 'r1',
    companyId: COMPANY,
    route: '/(admin)/requests/r1',
  } as const;
  await commitWrites((batch) => writeAdminNotice(batch, notice, id));
  await expect(deleteAllNotificationsForAudience('admin', 'staffId', ' ')).rejects.toThrow('whose');
  await expect(deleteAllNotificationsForAudience('admin', '', 'staff')).rejects.toThrow('whose');
  expect(backend.records.get(`admin_notifications/${id}`)).not.toBeNull();
  await deleteAllNotificationsForAudience('admin');
  expect(backend.records.list('admin_notifications')).toEqual([]);
});
