import { deepStrictEqual } from 'node:assert';

import { DEMO_PEOPLE } from '@/backend/demo/people';
import { field, givePassword, pickDay } from '@/e2e/formSteps';
import { aPdf, confirmAlert, pick, press, see } from '@/e2e/steps';
import type { Walk } from '@/e2e/walk';

/** Nothing of it is planned yet. */
const PROJECT = 'demo-project-safety-adviser';
const ACTIVITY = 'Inspect the new line';

/** An administrator plans a project from the hub, has its one activity carried out, approves it and completes it. */
const work: Walk = async ({ open, backend, screenshot }) => {
  const { records } = backend;
  const page = await open('/projects', { as: 'superAdmin', window: 'wide', theme: 'light' });
  await page.getByPlaceholder('Search projects').fill('line extension');
  await see(page, 'No Project Tasks under this project yet.');
  await screenshot(page, 'hub');
  await press(page, /^Adviser during the line extension/);

  await press(page, 'Create First Project Task');
  await field(page, 'Project Task Title').fill('Site visits');
  await press(page, 'Create Project Task');
  await confirmAlert(page, 'Project Task created successfully.');
  await press(page, /^1 Site visits/);

  await press(page, 'Add Activity');
  await field(page, 'Activity Title').fill(ACTIVITY);
  await pickDay(page, 'Scheduled Date', 1);
  await field(page, 'Scheduled Time').fill('14:30');
  await screenshot(page, 'new-activity');
  await press(page, 'Create Activity');
  await confirmAlert(page, 'Activity created successfully.');
  await press(page, /^1 Inspect the new line.* - 2:30 PM/);

  await press(page, DEMO_PEOPLE.fieldStaff.fullName);
  await press(page, 'Save Assignment');
  await confirmAlert(page, 'Activity assignment updated.');
  await see(page, 'Do You Want to Reassign?');

  // She hands her work in while half a note is typed.
  await field(page, 'Admin review note').fill('Thank');
  const [activity] = records.list('project_schedules', { projectId: PROJECT });
  const submission = {
    executionStatus: 'submitted_for_review',
    completionApprovalStatus: 'pending',
    staffCompletionSubmittedAt: new Date(),
    staffCompletionSubmittedBy: DEMO_PEOPLE.fieldStaff.uid,
    staffCompletionReportName: 'Findings.pdf',
    staffCompletionReportUrl: 'https://files.example/findings.pdf',
  };
  await records.commit([{ update: activity!.path, data: submission }]);
  await press(page, 'Open Staff Completion Review');
  await screenshot(page, 'review');
  await press(page, 'Approve Completion');
  await givePassword(page, 'Approve Completion');
  await confirmAlert(page, 'Activity completion has been approved.');
  const { adminCompletionReviewNotes, approvedTaskReportVisibility } = records.get(activity!.path)!.data;
  deepStrictEqual([adminCompletionReviewNotes, approvedTaskReportVisibility], ['Thank', 'client_visible']);

  await press(page, 'Open Project');
  await see(page, 'Awaiting completion report');
  await press(page, 'Complete Project');
  await pick(page, 'Attach Final Deliverable', aPdf('Final report.pdf'));
  await see(page, 'Final report.pdf');
  await press(page, 'Continue');
  await givePassword(page, 'Complete Project');
  await confirmAlert(page, 'The project has been marked as completed.');
  await page.getByRole('button', { name: 'Project Completed', disabled: true }).waitFor();
  await screenshot(page, 'completed');

  const project = records.get(`projects/${PROJECT}`)!.data;
  deepStrictEqual(
    {
      project: project.status,
      request: records.get(`project_requests/${project.requestId as string}`)?.data.status,
      files: records.list('client_documents', {
        projectId: PROJECT,
        documentPurpose: 'final_project_closeout',
      }).length,
      notices: records.list('client_notifications', { projectId: PROJECT, title: 'A report/file is ready' })
        .length,
    },
    { project: 'completed', request: 'completed', files: 1, notices: 1 },
  );
};

export default work;
