import { Calendar } from '@/ui/forms/Calendar';
import { Sheet } from '@/ui/sheets/Sheet';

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

/** Asks for a day. Shows as soon as it is mounted. */
export function DatePicker({ title, onClose, ...calendar }: DatePickerProps) {
  return (
    <Sheet visible title={title} maxWidth={400} onClose={() => onClose()}>
      <Calendar {...calendar} onPick={onClose} />
    </Sheet>
  );
}
