import { DayDialog } from '@/ui/forms/DayDialog';

export interface DatePickerProps {
  title: string;
  /** The chosen day, or else the one that the picker shows first. */
  day: Date;
  isChosen?: boolean;
  minimumDate?: Date;
  maximumDate?: Date;
  /** Called with the chosen day, or without one when the user cancels. */
  onClose: (picked?: Date) => void;
}

/**
 * Asks for a day. Shows as soon as it is mounted. The calendar of iOS reports only changes, so that the day which it shows
 * first can't be pressed, and takes a turn to another month for a choice. So a button confirms.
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
