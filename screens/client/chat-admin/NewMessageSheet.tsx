import type { ChatSending } from '@/screens/client/chat-admin/useChatSending';
import { Button } from '@/ui/Button';
import { AttachmentField } from '@/ui/forms/AttachmentField';
import { TextField } from '@/ui/forms/TextField';
import { Sheet } from '@/ui/sheets/Sheet';

interface NewMessageSheetProps extends Pick<ChatSending, 'form' | 'busy'> {
  onSend: () => void;
}

/** An unsent message is kept when the sheet closes, and shown again when the sheet reopens. */
export function NewMessageSheet({ form, busy, onSend }: NewMessageSheetProps) {
  return (
    <Sheet
      visible={form.isOpen}
      title="Start new message"
      message="Send a question or update to admin."
      onClose={form.close}
      footer={
        <Button icon="send" label="Send Message" running={busy} disabled={!form.isFilled} onPress={onSend} />
      }
    >
      <TextField
        label="Subject"
        placeholder="Subject"
        editable={!busy}
        value={form.subject}
        onChangeText={(subject) => form.change({ subject })}
      />
      <TextField
        multiline
        label="Message"
        placeholder="Write your message..."
        editable={!busy}
        value={form.body}
        onChangeText={(body) => form.change({ body })}
      />
      <AttachmentField
        label="Attach files or images"
        disabled={busy}
        drafts={form.files}
        onDraftsChange={(files) => form.change({ files })}
      />
    </Sheet>
  );
}
