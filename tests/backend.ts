import { type BackendOptions, start } from '@/backend/server';

/**
 * Starts an empty backend in memory where the app's own client looks for it. Call it in `beforeAll` and its `close`
 * in `afterAll`; each test file has its own.
 */
export async function startTestBackend(options: BackendOptions = {}) {
  const port = Number(process.env.EXPO_PUBLIC_LOCAL_BACKEND?.split(':')[1]);
  await new Promise((resolve) => {
    globalThis.reservedPort.close(resolve);
  });
  return start({ port, ...options, accounts: { passwordCost: 2 ** 10, ...options.accounts } });
}
