import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useEffectEvent } from 'react';
import type { DatePickerProps } from '@/ui/forms/DatePicker';

/**
 * The system's own dialog. It is opened only once: whenever it is told anything again, it jumps back to the day with which it
 * began.
 */
export function DatePicker({ day, minimumDate, maximumDate, onClose }: DatePickerProps) {
  const close = useEffectEvent(onClose);
  const open = useEffectEvent(() =>
    DateTimePickerAndroid.open({
      mode: 'date',
      value: day,
      minimumDate,
      maximumDate,
      onValueChange: (_event, picked) => close(picked),
      onDismiss: () => close(),
    }),
  );
  useEffect(() => {
    open();
    return () => void DateTimePickerAndroid.dismiss('date');
  }, []);
  return null;
}
