import { FormField, type FormFieldProps } from '@/ui/forms/FormField';
import { FilterChips, type FilterChipsProps } from '@/ui/lists/FilterChips';

export type ChoiceFieldProps<Value extends string> = Pick<FormFieldProps, 'label' | 'hint' | 'error'> &
  Omit<FilterChipsProps<Value>, 'wrap' | 'bleed'>;

/** A field with a few choices, all of them visible. */
export function ChoiceField<Value extends string>({ label, hint, error, ...chips }: ChoiceFieldProps<Value>) {
  return (
    <FormField label={label} hint={hint} error={error}>
      <FilterChips wrap {...chips} />
    </FormField>
  );
}
