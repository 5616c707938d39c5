import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { keepSecret } from '@/backend/accounts/secret';
import { describeDemo, drawDemoPassword, writeDemo } from '@/backend/demo/demo';
import { FirstAdminError, setUpFirstAdmin } from '@/backend/firstAdmin';
import { start } from '@/backend/server';
import { FolderInUseError } from '@/backend/sqlite';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: process.env.BACKEND_PORT ?? '8150' },
    host: { type: 'string', default: process.env.BACKEND_HOST ?? '127.0.0.1' },
    data: { type: 'string', default: process.env.BACKEND_DATA ?? '.data' },
    /** An exported web build to serve on the same address. */
    'web-root': { type: 'string', default: process.env.BACKEND_WEB_ROOT },
    /** What links in mails begin with, when people don't reach this machine as "localhost". */
    'public-url': { type: 'string', default: process.env.BACKEND_PUBLIC_URL },
    /** Where people open the app; the password page leads there. Unless given, the web root's own address. */
    'app-url': { type: 'string', default: process.env.BACKEND_APP_URL },
    /** The address of the super admin whom an empty folder gets in place of the demo. */
    'first-admin': { type: 'string', default: process.env.BACKEND_FIRST_ADMIN },
  },
});

const dataFolder = resolve(values.data);
const backend = await start({
  port: Number(values.port),
  host: values.host,
  dataFolder,
  publicUrl: values['public-url'],
  appUrl: values['app-url'],
  webRoot: values['web-root'] ? resolve(values['web-root']) : undefined,
}).catch(explainAndExit);
const hasFirstAdmin = await setUpFirstAdmin(backend, dataFolder, values['first-admin']).catch(explainAndExit);
const accounts = hasFirstAdmin ? describeFirstAdmin() : await setUpDemo();
const address = values['public-url'] ?? `http://${values.host}:${backend.port}`;
console.log(`Backend: ${address}`);
// Whoever started this one among others prints it where it isn't overlooked.
if (process.send) process.send(accounts);
else console.log(accounts);

/** Returns his link as long as he has no password. */
function describeFirstAdmin() {
  const [mail] = backend.outbox.mails;
  return mail ? `Choose the password of ${mail.to}:\n${mail.link}\n` : '';
}

/** Returns how to sign in. */
async function setUpDemo() {
  const password = keepSecret(
    dataFolder,
    'demo-password',
    () => process.env.DEMO_PASSWORD || drawDemoPassword(),
  );
  await writeDemo(backend, password);
  return `${describeDemo(password)}\n`;
}

/** What the operator can put right needs no stack trace. */
function explainAndExit(error: unknown): never {
  if (!(error instanceof FolderInUseError || error instanceof FirstAdminError)) throw error;
  console.error(error.message);
  process.exit(1);
}

let isClosing = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    if (isClosing) return;
    isClosing = true;
    backend.close().then(
      () => process.exit(0),
      (error: unknown) => {
        console.error('The backend did not stop cleanly:', error);
        process.exit(1);
      },
    );
  });
}
