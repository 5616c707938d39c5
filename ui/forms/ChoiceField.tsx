import { FormField, type FormFieldProps } from '@/ui/forms/FormField';
import { FilterChips, type FilterChipsProps } from '@/ui/lists/FilterChips';

export type ChoiceFieldProps<Value extends string> = Pick<FormFieldProps, 'label' | 'hint' | 'error'> &
  Omit<FilterChipsProps<Value>, 'wrap' | 'bleed'>;

/** A form's question with a few answers, all in sight. */
export function ChoiceField<Value extends string>({ label, hint, error, ...chips }: ChoiceFieldProps<Value>) {
  return (
    <FormField label={label} hint={hint} error={error}>
      <FilterChips wrap {...chips} />
    </FormField>
  );
}
