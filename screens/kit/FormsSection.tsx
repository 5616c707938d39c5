import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { AttachmentDraft, CollaborationAttachment } from '@/records/files/attachments';
import { Example } from '@/screens/kit/Example';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { AttachmentField } from '@/ui/forms/AttachmentField';
import { ChoiceField } from '@/ui/forms/ChoiceField';
import { DateField } from '@/ui/forms/DateField';
import { todayInputDate } from '@/ui/forms/dateInput';
import { SwitchField } from '@/ui/forms/SwitchField';
import { TextField } from '@/ui/forms/TextField';
import { space } from '@/ui/layout';

const DRAFTS: AttachmentDraft[] = [
  { name: 'Stack 3 readings.xlsx', uri: 'a', mimeType: 'application/vnd.ms-excel', sizeBytes: 48_200 },
  {
    name: 'Photograph of the effluent pond taken from the north fence after the rain.jpg',
    uri: 'b',
    mimeType: null,
    sizeBytes: null,
  },
];

const UPLOADED: CollaborationAttachment[] = ['Site plan.pdf', 'Permit 2026.pdf'].map((name) => ({
  id: name,
  name,
  url: 'https://example.com/',
  storagePath: name,
  mimeType: 'application/pdf',
  sizeBytes: 120_000,
  uploadedAt: null,
  uploadedByUid: null,
}));

const PRIORITIES = ['Low', 'Normal', 'High'].map((label) => ({ value: label, label }));

export function FormsSection() {
  const [priority, setPriority] = useState('Normal');
  const [subject, setSubject] = useState('');
  const [drafts, setDrafts] = useState(DRAFTS);
  const [day, setDay] = useState('2026-03-05');
  const [isUrgent, setUrgent] = useState(true);
  return (
    <View style={styles.column}>
      <Example title="Text fields">
        <View style={styles.form}>
          <TextField
            label="Subject"
            hint="One line that says what it is about."
            placeholder="Odour near the treatment plant"
            value={subject}
            onChangeText={setSubject}
          />
          <TextField label="Phone" defaultValue="0803" error="Enter a complete phone number." />
          <TextField multiline label="Message" placeholder="Describe what you saw" />
          <TextField label="Company" editable={false} value="Lekki Foods Processing Ltd" />
        </View>
      </Example>
      <Example title="Yes or no">
        <SwitchField label="Urgent" hint="We answer on the same day." value={isUrgent} onChange={setUrgent} />
        <SwitchField disabled label="Disabled" value={false} onChange={setUrgent} />
      </Example>
      <Example title="A choice between a few options">
        <ChoiceField label="Priority" options={PRIORITIES} selected={priority} onSelect={setPriority} />
      </Example>
      <Example title="Dates">
        <View style={styles.form}>
          <DateField label="Due date" value={day} onChange={setDay} helperText="Agreed with the client." />
          <DateField
            label="From today on"
            value={day}
            onChange={setDay}
            clearable={false}
            minimumDate={todayInputDate()}
          />
          <DateField label="No date yet" onChange={setDay} />
          <DateField
            locked
            label="Locked"
            value={day}
            onChange={setDay}
            onLockedPress={() => notifyAlert('This request is locked', 'Unlock it to change its dates.')}
          />
          <DateField disabled label="Disabled" value={day} onChange={setDay} />
        </View>
      </Example>
      <Example title="Attachments to send">
        <AttachmentField helper="Photos, reports or readings." drafts={drafts} onDraftsChange={setDrafts} />
      </Example>
      <Example title="Compact, for a reply box">
        <AttachmentField compact drafts={drafts} onDraftsChange={setDrafts} />
      </Example>
      <Example title="Uploaded files">
        <View style={styles.form}>
          <AttachmentField label="Files of this concern" attachments={UPLOADED} />
          <AttachmentField label="Response files" emptyText="No files were attached." />
        </View>
      </Example>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { maxWidth: 560, gap: space.xl },
  form: { gap: space.lg },
});
