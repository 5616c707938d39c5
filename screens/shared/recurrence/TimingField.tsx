import type { ComponentType } from 'react';
import {
  type NO_TIMING,
  RECURRENCE_BIANNUAL_TIMING_OPTIONS,
  RECURRENCE_DAY_OF_WEEK_OPTIONS,
  RECURRENCE_MONTH_OPTIONS,
  RECURRENCE_QUARTER_TIMING_OPTIONS,
} from '@/services/commercial/renewals/recurrenceOptions';
import { ChoiceField } from '@/ui/forms/ChoiceField';
import { TextField, type TextFieldProps } from '@/ui/forms/TextField';
import type { ChipOption } from '@/ui/lists/FilterChips';
import { lookUp } from '@/values/lookUp';
import { keepDigits } from '@/values/text';

type Timing = typeof NO_TIMING;

/** Timing options for the frequencies that offer a fixed choice, keyed by frequency. */
const CHOICES: Record<string, [field: keyof Timing, label: string, options: readonly ChipOption<string>[]]> =
  {
    weekly: ['recurrenceDayOfWeek', 'Preferred day of week', RECURRENCE_DAY_OF_WEEK_OPTIONS],
    quarterly: ['recurrenceQuarterTiming', 'Preferred quarter timing', RECURRENCE_QUARTER_TIMING_OPTIONS],
    biannual: ['recurrenceBiannualTiming', 'Preferred half-year timing', RECURRENCE_BIANNUAL_TIMING_OPTIONS],
    yearly: ['recurrenceYearMonth', 'Preferred month', RECURRENCE_MONTH_OPTIONS],
  };

export interface TimingFieldProps {
  plan: Timing & { recurrenceFrequency: string };
  change: (changed: Partial<Timing>) => void;
  /** Placeholder of the note that describes a custom schedule. */
  notePlaceholder: string;
  editable?: boolean;
  /** The component that the form uses for its text fields. */
  Field?: ComponentType<TextFieldProps>;
}

/** Asks for the timing of a recurring service, such as the day of the month. The input depends on the frequency. */
export function TimingField({
  plan,
  change,
  notePlaceholder,
  editable = true,
  Field = TextField,
}: TimingFieldProps) {
  if (plan.recurrenceFrequency === 'monthly') {
    return (
      <Field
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
      <Field
        multiline
        label="Custom schedule note"
        placeholder={notePlaceholder}
        editable={editable}
        value={plan.recurrenceCustomNote}
        onChangeText={(recurrenceCustomNote) => change({ recurrenceCustomNote })}
      />
    );
  }
  const choice = lookUp(CHOICES, plan.recurrenceFrequency);
  if (!choice) return null;
  const [field, label, options] = choice;
  return (
    <ChoiceField
      label={label}
      options={options}
      selected={plan[field]}
      disabled={!editable}
      onSelect={(value) => change({ [field]: value })}
    />
  );
}
