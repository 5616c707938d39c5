import { NativeModules } from 'react-native';

// What lies below the date picker on Android: a dialog of the system. Opened a second time it only turns back, and answers
// those who have opened it first.

interface Answer {
  action: 'dateSetAction' | 'dismissedAction';
  timestamp?: number;
  utcOffset?: number;
}

let dialog: { day: number; answer: (answer: Answer) => void } | null = null;

function close(answer: Answer) {
  dialog?.answer(answer);
  dialog = null;
}

export const systemDateDialog = {
  turnTo(day: Date) {
    dialog!.day = day.getTime();
  },
  confirm: () => close({ action: 'dateSetAction', timestamp: dialog!.day, utcOffset: 0 }),
};

const RNCDatePicker = {
  open: ({ value }: { value: number }) =>
    new Promise<Answer>((answer) => {
      if (dialog) dialog.day = value;
      else dialog = { day: value, answer };
    }),
  dismiss: async () => close({ action: 'dismissedAction' }),
};

Object.assign(NativeModules, {
  RNCDatePicker,
  RNCTimePicker: {},
  RNCMaterialDatePicker: {},
  RNCMaterialTimePicker: {},
});
