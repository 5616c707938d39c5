import { start } from '@/backend/server';
import { anybody } from '@/tests/anybody';

/**
 * A backend whose rules allow everything, as a process of its own: DATA_FOLDER [PORT [WEB_ROOT]]. Prints its port when
 * it's ready. For what needs a real process: killing it under load, and measuring.
 */
const [, , dataFolder = null, port = '0', webRoot] = process.argv;
const backend = await start({
  dataFolder,
  port: Number(port),
  webRoot,
  recordRules: { '{collection}/{id}': anybody },
});
console.log(backend.port);
process.once('SIGTERM', () => void backend.close().then(() => process.exit(0)));
