import { messageOf } from '@/records/errors';
import { ActionButton } from '@/screens/admin/task-details/ActionButton';
import {
  type CorrectionStep,
  OPEN_CORRECTION,
  REOPEN,
  RESOLVE_CORRECTION,
  UNDO_OVERRIDE,
} from '@/screens/admin/task-details/review/correctionSteps';
import { fieldStyles, StateBox } from '@/screens/admin/task-details/StateBox';
import type { Workbench } from '@/screens/admin/task-details/useWorkbench';
import { getCorrectionStatusLabel } from '@/services/work/activities/activityRecord';
import { getCorrectionStatus } from '@/services/work/statusDerivation';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { TextField } from '@/ui/forms/TextField';

/** For an activity that is completed, or whose correction is open. */
export function CorrectionCard({ bench }: { bench: Workbench }) {
  const { task, officiallyCompleted, overrideCompletion, correctionOpen, responsibleLabel } = bench.details;
  return (
    <AdminSectionCard
      title="Formal Correction / Change-Order"
      subtitle="For completed work that has to be corrected. The activity is open again until the correction is approved or resolved."
    >
      <StateBox
        label="Correction status"
        tone={correctionOpen ? 'warning' : 'default'}
        value={getCorrectionStatusLabel(getCorrectionStatus(task))}
        lines={[
          task.correctionReason,
          task.correctionResolutionNotes && `Resolution: ${task.correctionResolutionNotes}`,
          `Current responsibility: ${responsibleLabel}`,
        ]}
      />
      {officiallyCompleted && !overrideCompletion && (
        <StateBox
          label="Mistaken approval recovery"
          lines={['Use this when approval was clicked too soon and staff need to revise or redo the work.']}
        >
          <StepForm bench={bench} step={REOPEN} />
        </StateBox>
      )}
      {overrideCompletion && (
        <StateBox
          label="Emergency override recovery"
          lines={['Takes back a completion that was set by override. The activity is open again.']}
        >
          <StepForm bench={bench} step={UNDO_OVERRIDE} />
        </StateBox>
      )}
      <StepForm bench={bench} step={correctionOpen ? RESOLVE_CORRECTION : OPEN_CORRECTION} />
    </AdminSectionCard>
  );
}

function StepForm({ bench, step }: { bench: Workbench; step: CorrectionStep }) {
  const { task } = bench.details;

  function take() {
    const text = bench.texts[step.text].trim();
    if (!text) return notifyAlert(...step.required);
    bench.confirm('correction', {
      ...step.question(task.title || 'this Activity'),
      onConfirm: (press) => step.take({ taskId: task.id, adminId: bench.adminId, press }, text, task),
      uses: [step.text],
      done: step.done,
      failed: (error) => ['Error', messageOf(error, step.failed)],
    });
  }

  return (
    <>
      <TextField multiline {...step.field} style={fieldStyles.note} {...bench.bind(step.text)} />
      <ActionButton
        bench={bench}
        kind="secondary"
        label={step.button}
        busy={['correction', step.busy]}
        onPress={take}
      />
    </>
  );
}
