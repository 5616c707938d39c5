import { signInWithEmailAndPassword } from 'firebase/auth';
import { auth } from '@/records/connection/backend';
import { getActiveStaffOptions } from '@/services/work/activities/activityReads';
import { startTestBackend } from '@/tests/backend';

test('returns only active staff, sorted by name', async () => {
  const backend = await startTestBackend();
  await backend.accounts.create({ uid: 'admin', email: 'admin@example.com', password: 'secret-12' });
  await backend.put({
    'users/admin': { role: 'admin', fullName: 'Abe' },
    'users/s1': { role: 'staff', fullName: ' ', name: 'Zoe', email: 'zoe@example.com' },
    'users/s2': { role: 'staff', email: 'bo@example.com', isActive: true },
    'users/s3': { role: 'staff', fullName: 'Gone', isActive: false },
  });
  await signInWithEmailAndPassword(auth, 'admin@example.com', 'secret-12');
  expect(await getActiveStaffOptions()).toEqual([
    { id: 's2', displayName: 'bo@example.com', email: 'bo@example.com', isActive: true, staffSince: null },
    { id: 's1', displayName: 'Zoe', email: 'zoe@example.com', isActive: true, staffSince: null },
  ]);
});
