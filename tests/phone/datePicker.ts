import { NativeModules } from 'react-native';

// A stand-in for Android's native date dialog. Opening it again while it is open only selects the new date, and the first caller
// gets the result.

interface DialogResult {
  action: 'dateSetAction' | 'dismissedAction';
  timestamp?: number;
  utcOffset?: number;
}

let dialog: { day: number; report: (result: DialogResult) => void } | null = null;

function close(result: DialogResult) {
  dialog?.report(result);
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
    new Promise<DialogResult>((report) => {
      if (dialog) dialog.day = value;
      else dialog = { day: value, report };
    }),
  dismiss: async () => close({ action: 'dismissedAction' }),
};

Object.assign(NativeModules, {
  RNCDatePicker,
  RNCTimePicker: {},
  RNCMaterialDatePicker: {},
  RNCMaterialTimePicker: {},
});
