import { Calendar } from '@/ui/Calendar';
import { Sheet } from '@/ui/Sheet';

export interface DatePickerProps {
  title: string;
  /** The day on which it opens. */
  day: Date;
  minimumDate?: Date;
  maximumDate?: Date;
  /** With the chosen day, or without one when the user leaves. */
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
