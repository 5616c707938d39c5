import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';

const root = join(__dirname, '..');
const bundle = join(root, '.cache/openBackend.mjs');

/** Bundles `openBackend.ts`; once is enough for all that are started. */
export function bundleOpenBackend() {
  const esbuild = join(root, 'node_modules/esbuild/bin/esbuild');
  const options = [
    '--bundle',
    '--platform=node',
    '--format=esm',
    '--packages=external',
    '--log-level=warning',
  ];
  execFileSync(esbuild, [join(__dirname, 'openBackend.ts'), ...options, `--outfile=${bundle}`], {
    cwd: root,
  });
}

export async function runOpenBackend(
  dataFolder: string,
  port = 0,
): Promise<{ process: ChildProcess; port: number }> {
  const child = spawn(process.execPath, [bundle, dataFolder, String(port)], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const [text] = (await once(child.stdout, 'data')) as [Buffer];
  return { process: child, port: Number(text.toString()) };
}
