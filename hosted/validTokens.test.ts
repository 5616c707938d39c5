import { inDays } from '@/tests/days';
import { startHostedRules } from '@/tests/hostedRules';

// Tokens stay valid for up to an hour after an administrator's sessions were ended, or an account was deleted. The local backend
// rejects them itself, but in hosted projects, only the access rules do.

const callerOf = (uid: string) => ({ uid, email: `${uid}@example.com`, name: uid });

test("an administrator can't read records after their sessions were ended", async () => {
  const { put, mayGet } = await startHostedRules('valid-tokens');
  await put({
    'users/current': { role: 'admin' },
    'users/ended': { role: 'admin', sessionsEndedAt: inDays(1) },
  });
  expect(await mayGet(callerOf('current'), 'projects/any')).toBe(true);
  expect(await mayGet(callerOf('ended'), 'projects/any')).toBe(false);
});

test("a user can't create a new profile after their account was deleted", async () => {
  const { put, mayWrite } = await startHostedRules('valid-tokens');
  await put({ 'account_deletion_requests/deleted': {} });
  const maySignUp = (uid: string) => {
    const { email } = callerOf(uid);
    const profile = { role: 'client', membershipStatus: 'active', email, companyId: uid };
    return mayWrite(callerOf(uid), `users/${uid}`, profile);
  };
  expect(await maySignUp('new')).toBe(true);
  expect(await maySignUp('deleted')).toBe(false);
});
