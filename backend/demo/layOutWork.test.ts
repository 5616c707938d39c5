import { signInWithEmailAndPassword } from 'firebase/auth';
import { writeDemo } from '@/backend/demo/demo';
import { DEMO_PEOPLE } from '@/backend/demo/people';
import { recalculateProjectHierarchyCompletion } from '@/services/work/completionRecalculation';
import { auth } from '@/session/backend';
import { startTestBackend, type TestBackend } from '@/tests/backend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await writeDemo(backend, 'secret-12');
  await signInWithEmailAndPassword(auth, DEMO_PEOPLE.superAdmin.email, 'secret-12');
});
afterAll(() => backend.close());

test('the demo has projects in every state, each as its work says', async () => {
  const projects = backend.records.list('projects');
  const stored = projects.map(({ data }) => data.projectStatus);
  const derived = await Promise.all(
    projects.map(
      async ({ id }) => (await recalculateProjectHierarchyCompletion({ projectId: id }))?.projectStatus,
    ),
  );
  expect(derived).toEqual(stored);
  const states = ['active', 'in_progress', 'overdue', 'in_review', 'correction_open'];
  expect(new Set(derived)).toEqual(new Set([...states, 'awaiting_completion_report', 'completed']));
});
