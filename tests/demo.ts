import { signInWithEmailAndPassword } from 'firebase/auth';
import { writeDemo } from '@/backend/demo/demo';
import { DEMO_PEOPLE, type DemoPerson } from '@/backend/demo/people';
import type { BackendOptions } from '@/backend/server';
import { auth } from '@/records/connection/backend';
import { startTestBackend, type TestBackend } from '@/tests/backend';

const PASSWORD = 'secret-12';

/** Like `startTestBackend`, with the demo data. */
export async function startDemoBackend(options?: BackendOptions): Promise<TestBackend> {
  const backend = await startTestBackend(options);
  await writeDemo(backend, PASSWORD);
  return backend;
}

export async function signInAsDemo(person: DemoPerson) {
  await signInWithEmailAndPassword(auth, DEMO_PEOPLE[person].email, PASSWORD);
}
