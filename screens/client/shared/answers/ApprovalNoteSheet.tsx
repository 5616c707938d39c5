import { TextField } from '@/ui/forms/TextField';
import { Sheet } from '@/ui/sheets/Sheet';
import { SheetButtons } from '@/ui/sheets/SheetButtons';

export interface ApprovalNoteSheetProps {
  visible: boolean;
  running: boolean;
  note: string;
  onChangeNote: (note: string) => void;
  /** Called if the client chooses not to add a note. */
  onSkip: () => void;
  onClose: () => void;
  onSend: () => void;
}

/** Asks for an optional note after the client has approved a quotation. */
export function ApprovalNoteSheet({
  visible,
  running,
  note,
  onChangeNote,
  onSkip,
  onClose,
  onSend,
}: ApprovalNoteSheetProps) {
  return (
    <Sheet
      visible={visible}
      title="Add a note?"
      message="Your approval has been submitted. You can optionally add a note for Tavrel. This is not required."
      unsaved={note.trim() !== ''}
      running={running}
      onClose={onClose}
      footer={
        <SheetButtons
          label="Send Note"
          running={running}
          onPress={onSend}
          cancelLabel="Skip / Done"
          onCancel={onSkip}
        />
      }
    >
      <TextField
        label="Optional note"
        placeholder="Example: Please prioritize starting next week."
        multiline
        value={note}
        onChangeText={onChangeNote}
      />
    </Sheet>
  );
}
