import { hostedFunctions, mockAuth } from '@/hosted/functions/tests/onFirestore';

test('server functions reject callers who are not signed in, or whose session has ended', async () => {
  const { run } = hostedFunctions.adminGetClientDirectory!;
  const rejection = { code: 'unauthenticated' };
  await expect(run({})).rejects.toMatchObject(rejection);
  jest.spyOn(mockAuth, 'verifyIdToken').mockRejectedValue({ code: 'auth/id-token-revoked' });
  await expect(run({ auth: { uid: 'ann', token: {} } })).rejects.toMatchObject(rejection);
});
