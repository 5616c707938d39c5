import {
  PO_CURRENCY,
  type PurchaseOrderFlow,
} from '@/screens/client/project-details/billing/usePurchaseOrder';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { DateField } from '@/ui/forms/DateField';
import { FileChoiceField } from '@/ui/forms/FileChoiceField';
import { pickFiles } from '@/ui/forms/pickFiles';
import { TextField } from '@/ui/forms/TextField';
import { Sheet } from '@/ui/sheets/Sheet';
import { SheetButtons } from '@/ui/sheets/SheetButtons';
import { useAction } from '@/ui/useAction';

const OCCASIONS = {
  rejected: ['Resubmit Purchase Order', 'Your previous PO was rejected. Upload a corrected Purchase Order.'],
  requested: [
    'Submit Purchase Order',
    "Tavrel has requested your company's Purchase Order for this project.",
  ],
  unrequested: ['Submit Purchase Order', "Upload your company's Purchase Order when it is available."],
} as const;

export function PurchaseOrderForm({
  flow,
  occasion,
}: {
  flow: PurchaseOrderFlow;
  occasion: keyof typeof OCCASIONS;
}) {
  const { form, change, sending } = flow;
  const picking = useAction(
    async () => {
      const [file] = await pickFiles({ types: ['application/pdf', 'image/*'] });
      if (file) change({ file });
    },
    (error) =>
      notifyFailure(error, 'Error', 'Unable to attach the Purchase Order file.', 'Pick PO file error:'),
  );
  if (!form) return null;

  const { entries } = form;
  const [title, message] = OCCASIONS[occasion];
  return (
    <Sheet
      visible={form.isVisible}
      title={title}
      message={message}
      maxWidth={520}
      unsaved={form.isChangedByUser}
      running={sending}
      closableWhileRunning
      onClose={flow.close}
      footer={
        <SheetButtons
          label={sending ? 'Sending...' : 'Send Purchase Order'}
          running={sending}
          onPress={flow.send}
        />
      }
    >
      <TextField
        label="PO Number"
        placeholder="PO-2026-05-17"
        autoCapitalize="characters"
        returnKeyType="next"
        value={entries.poNumber}
        onChangeText={(poNumber) => change({ poNumber })}
      />
      <DateField
        label="PO Date"
        placeholder="Select date"
        clearable={false}
        value={entries.poDate}
        onChange={(poDate) => change({ poDate })}
      />
      <TextField
        label="PO Amount"
        placeholder="Optional amount"
        keyboardType="numeric"
        value={entries.poAmount}
        onChangeText={(poAmount) => change({ poAmount })}
      />
      <TextField label="Currency" value={PO_CURRENCY} hint="Nigerian Naira" editable={false} />
      <TextField
        multiline
        label="Optional Note"
        placeholder="Add a note for Tavrel"
        submitBehavior="blurAndSubmit"
        value={entries.poClientNote}
        onChangeText={(poClientNote) => change({ poClientNote })}
      />
      <FileChoiceField
        name={entries.file?.name}
        pickLabel="Upload PO Document"
        onPick={() => void picking.run()}
        onClear={() => change({ file: null })}
      />
    </Sheet>
  );
}
