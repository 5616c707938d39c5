import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useEffectEvent } from 'react';
import type { DatePickerProps } from '@/ui/forms/DatePicker';

/** The system's date dialog. It is opened only once, because any later update makes it jump back to its initial day. */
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
