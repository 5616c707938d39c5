import {
  completeTaskAndRecalculate,
  deleteJobAndLinkedTasks,
  deleteTaskAndRecalculate,
  editJobAndSyncTasks,
  recalculateProjectJobStatus,
} from '@/services/work/phases/workPhases';
import { startTestBackend, type TestBackend } from '@/tests/backend';
import { addPeople, signInAs } from '@/tests/people';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
  await addPeople(backend);
  await signInAs('admin');
});
afterAll(() => backend.close());

const ids = { projectId: 'p1', jobId: 'j1' };
const phase = 'projects/p1/jobs/j1';
const ownTasks = () =>
  backend.records.list('project_schedules', ids).filter((task) => !task.data.scheduleType);

/** A work phase with its activities, and two rows that merely look like them. */
async function plan(taskCount: number) {
  const rows = Array.from({ length: taskCount }, (_, index) => [
    `project_schedules/t${index}`,
    { ...ids, jobTitle: 'Old' },
  ]);
  await backend.put({
    [phase]: { title: 'Old', status: 'in_progress' },
    ...Object.fromEntries(rows),
    'project_schedules/schedule': { ...ids, jobTitle: 'Old', scheduleType: 'job' },
    'project_schedules/foreign': { projectId: 'p2', jobId: 'j1', jobTitle: 'Old' },
  });
}

const strangers = () =>
  ['schedule', 'foreign'].map((id) => backend.read(`project_schedules/${id}`)?.jobTitle);

test('renaming a work phase renames it on its activities', async () => {
  await plan(0);
  expect(await editJobAndSyncTasks({ ...ids, title: 'Empty' })).toEqual({ updatedTaskCount: 0 });
  await plan(451);
  await expect(editJobAndSyncTasks({ ...ids, title: ' ' })).rejects.toThrow('Job title is required.');
  expect(await editJobAndSyncTasks({ ...ids, title: ' New ', description: ' Six sites ' })).toEqual({
    updatedTaskCount: 451,
  });
  expect(backend.read(phase)).toMatchObject({ title: 'New', description: 'Six sites' });
  expect(ownTasks().every((task) => task.data.jobTitle === 'New')).toBe(true);
  expect(strangers()).toEqual(['Old', 'Old']);
});

test('a deletion that fails halfway leaves the work phase, and is finished by the next', async () => {
  await plan(451);
  const heal = backend.fail('write', /\/jobs\//);
  await expect(deleteJobAndLinkedTasks(ids)).rejects.toMatchObject({ code: 'permission-denied' });
  heal();
  expect(backend.read(phase)).toBeDefined();
  expect(ownTasks()).toHaveLength(1);

  expect(await deleteJobAndLinkedTasks(ids)).toMatchObject({ deletedTaskCount: 1 });
  expect(backend.read(phase)).toBeUndefined();
  expect(strangers()).toEqual(['Old', 'Old']);

  await plan(0);
  expect(await deleteJobAndLinkedTasks(ids)).toEqual({ deletedTaskCount: 0, deletedTaskIds: [] });
  expect(backend.read(phase)).toBeUndefined();
});

test('an activity is completed by override only with a reason, and its work phase follows', async () => {
  await plan(1);
  await backend.put({ 'projects/p1': { title: 'Air study' } });
  const complete = (statusOverrideReason: string) =>
    completeTaskAndRecalculate({ taskId: 't0', adminId: 'admin', statusOverrideReason });
  await expect(complete(' ')).rejects.toThrow('Emergency admin override requires a reason.');
  expect(await complete(' Seen on site ')).toBe('completed');
  expect(backend.read('project_schedules/t0')).toMatchObject({
    completionSource: 'admin_override',
    statusOverrideReason: 'Seen on site',
  });
  expect(backend.read(phase)?.status).toBe('completed');
});

test('a deleted activity no longer counts for its work phase', async () => {
  await plan(2);
  await backend.put({ 'project_schedules/t1': { ...ids, status: 'completed' } });
  expect(await deleteTaskAndRecalculate({ ...ids, taskId: 't0' })).toBe('completed');
  expect(await deleteTaskAndRecalculate({ ...ids, taskId: 't1' })).toBe('pending');
  expect(backend.read(phase)?.status).toBe('pending');
  expect(await deleteTaskAndRecalculate({ ...ids, taskId: ' ' })).toBeNull();
});

test('an activity without its work phase can be deleted, other failures are told', async () => {
  await plan(2);
  const heal = backend.fail('write', /\/jobs\//);
  await expect(deleteTaskAndRecalculate({ ...ids, taskId: 't0' })).rejects.toBeDefined();
  heal();
  await backend.records.commit([{ delete: phase }]);
  expect(await deleteTaskAndRecalculate({ ...ids, taskId: 't1' })).toBeNull();
  expect(backend.read('project_schedules/t1')).toBeUndefined();
});

test('an activity that is being changed counts with its new fields', async () => {
  await plan(1);
  const change = { overrideTaskId: 't0', overrideTaskPatch: { status: 'completed' } };
  expect(await recalculateProjectJobStatus({ ...ids, ...change })).toBe('completed');
  expect(backend.read(phase)?.status).toBe('completed');
});
