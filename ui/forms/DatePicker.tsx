import { DayDialog } from '@/ui/forms/DayDialog';

export interface DatePickerProps {
  title: string;
  /** The chosen day or, if there is none, the day that the picker opens with. */
  day: Date;
  isChosen?: boolean;
  minimumDate?: Date;
  maximumDate?: Date;
  /** Called with the chosen day, or without one when the user cancels. */
  onClose: (picked?: Date) => void;
}

/**
 * A date picker that opens on mount. The user confirms the day with a button, because the iOS calendar also reports a new day when
 * the user only turns to another month.
 */
export function DatePicker({ title, day, minimumDate, maximumDate, onClose }: DatePickerProps) {
  return (
    <DayDialog
      title={title}
      day={day}
      minimumDate={minimumDate}
      maximumDate={maximumDate}
      onSave={onClose}
      onClose={() => onClose()}
    />
  );
}
