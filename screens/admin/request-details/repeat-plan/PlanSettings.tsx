import { EntryField } from '@/screens/admin/request-details/parts/EntryField';
import { CopySettings } from '@/screens/admin/request-details/repeat-plan/CopySettings';
import { type PlanEntries, readPlanEntries } from '@/services/commercial/renewals/planEntries';
import {
  NO_TIMING,
  RECURRENCE_APPROVAL_MODE_OPTIONS,
  RECURRENCE_BIANNUAL_TIMING_OPTIONS,
  RECURRENCE_CYCLE_TARGET_OPTIONS,
  RECURRENCE_DAY_OF_WEEK_OPTIONS,
  RECURRENCE_END_OPTIONS,
  RECURRENCE_FREQUENCY_OPTIONS,
  RECURRENCE_MONTH_OPTIONS,
  RECURRENCE_QUARTER_TIMING_OPTIONS,
} from '@/services/commercial/renewals/recurrenceOptions';
import { Notice } from '@/ui/Notice';
import { DateField } from '@/ui/forms/DateField';
import { FormField } from '@/ui/forms/FormField';
import { type ChipOption, FilterChips } from '@/ui/lists/FilterChips';
import { keepDigits } from '@/values/text';

const MODES = [
  { value: 'once', label: 'No, this is a one-time request' },
  { value: 'repeat', label: 'Yes, repeat this service' },
];

/** The timings that are chosen from a list, by frequency. */
const TIMINGS: Partial<Record<string, [keyof typeof NO_TIMING, string, readonly ChipOption<string>[]]>> = {
  weekly: ['recurrenceDayOfWeek', 'Preferred day of week', RECURRENCE_DAY_OF_WEEK_OPTIONS],
  quarterly: ['recurrenceQuarterTiming', 'Preferred quarter timing', RECURRENCE_QUARTER_TIMING_OPTIONS],
  biannual: ['recurrenceBiannualTiming', 'Preferred half-year timing', RECURRENCE_BIANNUAL_TIMING_OPTIONS],
  yearly: ['recurrenceYearMonth', 'Preferred month', RECURRENCE_MONTH_OPTIONS],
};

interface PlanSettingsProps {
  plan: PlanEntries;
  change: (changed: Partial<PlanEntries>) => void;
  editable: boolean;
  isBusy: boolean;
}

/** The administrators' form of a plan. A client's has other words and fewer settings. */
export function PlanSettings(form: PlanSettingsProps) {
  const { plan, change, editable } = form;
  return (
    <>
      <Choice
        label="Client marked this request as recurring"
        options={MODES}
        selected={plan.recurrenceEnabled ? 'repeat' : 'once'}
        editable={editable}
        onSelect={(mode) => change(mode === 'repeat' ? { recurrenceEnabled: true } : readPlanEntries({}))}
      />
      {plan.recurrenceEnabled && (
        <>
          <Schedule {...form} />
          <Timing {...form} />
          <Renewals {...form} />
        </>
      )}
    </>
  );
}

function Schedule({ plan, change, editable, isBusy }: PlanSettingsProps) {
  function chooseEnd(recurrenceEndMode: string) {
    change({
      recurrenceEndMode,
      ...(recurrenceEndMode !== 'date' && { recurrenceEndDate: '' }),
      ...(recurrenceEndMode !== 'cycles' && { recurrenceCycleCount: '' }),
    });
  }

  return (
    <>
      <Choice
        label="Frequency"
        options={RECURRENCE_FREQUENCY_OPTIONS}
        selected={plan.recurrenceFrequency}
        editable={editable}
        onSelect={(recurrenceFrequency) => change({ recurrenceFrequency, ...NO_TIMING })}
      />
      <DateField
        label="Preferred start date"
        placeholder="Select preferred start date"
        value={plan.recurrenceStartDate}
        disabled={isBusy || !editable}
        onChange={(recurrenceStartDate) => change({ recurrenceStartDate })}
      />
      <Choice
        label="When should it stop?"
        options={RECURRENCE_END_OPTIONS}
        selected={plan.recurrenceEndMode}
        editable={editable}
        onSelect={chooseEnd}
      />
      {plan.recurrenceEndMode === 'date' && (
        <DateField
          label="End date"
          placeholder="Select recurrence end date"
          value={plan.recurrenceEndDate}
          disabled={isBusy || !editable}
          onChange={(recurrenceEndDate) => change({ recurrenceEndDate })}
        />
      )}
      {plan.recurrenceEndMode === 'cycles' && (
        <EntryField
          label="Number of renewals"
          placeholder="Enter number of renewals"
          inputMode="numeric"
          editable={editable}
          value={plan.recurrenceCycleCount}
          onChangeText={(text) => change({ recurrenceCycleCount: keepDigits(text) })}
        />
      )}
    </>
  );
}

function Timing({ plan, change, editable }: PlanSettingsProps) {
  if (plan.recurrenceFrequency === 'monthly') {
    return (
      <EntryField
        label="Preferred day of month"
        placeholder="e.g. 15"
        inputMode="numeric"
        editable={editable}
        value={plan.recurrenceDayOfMonth}
        onChangeText={(text) => change({ recurrenceDayOfMonth: keepDigits(text) })}
      />
    );
  }
  if (plan.recurrenceFrequency === 'custom') {
    return (
      <EntryField
        multiline
        label="Custom schedule note"
        placeholder="Describe the preferred repeat schedule"
        editable={editable}
        value={plan.recurrenceCustomNote}
        onChangeText={(recurrenceCustomNote) => change({ recurrenceCustomNote })}
      />
    );
  }
  const timing = TIMINGS[plan.recurrenceFrequency];
  if (!timing) return null;
  const [field, label, options] = timing;
  return (
    <Choice
      label={label}
      options={options}
      selected={plan[field]}
      editable={editable}
      onSelect={(value) => change({ [field]: value })}
    />
  );
}

function Renewals({ plan, change, editable }: PlanSettingsProps) {
  return (
    <>
      <EntryField
        multiline
        label="Note for the client"
        placeholder="Add any notes about the recurring schedule."
        editable={editable}
        value={plan.recurrenceClientNote}
        onChangeText={(recurrenceClientNote) => change({ recurrenceClientNote })}
      />
      <Choice
        label="How each renewal gets approved"
        options={RECURRENCE_APPROVAL_MODE_OPTIONS}
        selected={plan.recurrenceApprovalMode}
        editable={editable}
        onSelect={(recurrenceApprovalMode) => change({ recurrenceApprovalMode })}
      />
      <Choice
        label="What gets created for each renewal?"
        options={RECURRENCE_CYCLE_TARGET_OPTIONS}
        selected={plan.recurrenceCycleCreationTarget}
        editable={editable}
        onSelect={(recurrenceCycleCreationTarget) => change({ recurrenceCycleCreationTarget })}
      />
      <CopySettings plan={plan} change={change} editable={editable} />
      <EntryField
        multiline
        label="Internal notes"
        placeholder="Internal planning notes for this repeat service"
        editable={editable}
        value={plan.recurrenceAdminNote}
        onChangeText={(recurrenceAdminNote) => change({ recurrenceAdminNote })}
      />
      <Notice icon="alert-triangle">
        Only enable auto-activation after the client has approved a recurring agreement. Each new renewal
        still needs to be reviewed before work begins.
      </Notice>
    </>
  );
}

interface ChoiceProps {
  label: string;
  options: readonly ChipOption<string>[];
  selected: string;
  editable: boolean;
  onSelect: (value: string) => void;
}

function Choice({ label, editable, ...chips }: ChoiceProps) {
  return (
    <FormField label={label}>
      <FilterChips wrap {...chips} disabled={!editable} />
    </FormField>
  );
}
