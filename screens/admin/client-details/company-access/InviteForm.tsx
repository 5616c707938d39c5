import { COMPANY_ACCESS_TIER_OPTIONS, type ClientAccessTier } from '@/company/access/accessTiers';
import { createCompanyMemberInvite } from '@/company/invites';
import { messageOf } from '@/records/errors';
import type { ManagedCompany } from '@/screens/admin/client-details/company-access/managedCompany';
import { notifyAlert } from '@/ui/dialogs/dialogs';
import { notifyFailure } from '@/ui/dialogs/notifyFailure';
import { FormField } from '@/ui/forms/FormField';
import { TextField } from '@/ui/forms/TextField';
import { useEntries } from '@/ui/forms/useEntries';
import { useNewRecord } from '@/ui/forms/useNewRecord';
import { SelectableRow } from '@/ui/lists/SelectableRow';
import { NameLines } from '@/ui/sections/NameLines';
import { Sheet } from '@/ui/sheets/Sheet';
import { SheetButtons } from '@/ui/sheets/SheetButtons';
import { useAction } from '@/ui/useAction';

const EMPTY = { email: '', displayName: '', clientAccessTier: 'restricted_access' as ClientAccessTier };

export function InviteForm({ company, onClose }: { company: ManagedCompany; onClose: () => void }) {
  const { entries, change, isChanged } = useEntries(EMPTY);
  const newInvite = useNewRecord();
  const { running, run } = useAction(
    async () => {
      if (!entries.email.trim()) {
        return notifyAlert('Email required', 'Enter the email address for the company member.');
      }
      const { companyId, companyName, adminUid: invitedBy } = company;
      const invite = await newInvite.create(entries, ({ id: pressId }) =>
        createCompanyMemberInvite({ ...entries, companyId, companyName, invitedBy, pressId }),
      );
      await company.reload();
      onClose();
      return notifyAlert(
        'Invite Created',
        `Share this invite code with ${invite.email}:\n\n${invite.inviteCode}\n\nThey must use this code when creating their Tavrel account.`,
      );
    },
    (error) => {
      const text = messageOf(error, 'Unable to create this invite right now.');
      notifyFailure(error, 'Invite Failed', text, 'Create company member invite error:');
      // The invite may have been stored even though the response was lost. In that case, the reloaded list shows its code.
      void company.reload();
    },
  );
  const create = () => void run();

  return (
    <Sheet
      visible
      title="Invite Company Member"
      message="Create a controlled invite for this company. The user must sign up with the code before they are linked to the company workspace."
      unsaved={isChanged}
      running={running}
      onClose={onClose}
      onSubmit={create}
      footer={<SheetButtons label="Create Invite" running={running} onPress={create} />}
    >
      <TextField
        label="Email"
        placeholder="name@company.com"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        value={entries.email}
        onChangeText={(email) => change({ email })}
      />
      <TextField
        label="Display Name"
        placeholder="Optional contact name"
        value={entries.displayName}
        onChangeText={(displayName) => change({ displayName })}
      />
      <FormField label="Access Level">
        {COMPANY_ACCESS_TIER_OPTIONS.map(({ value, label, helper }) => (
          <SelectableRow
            key={value}
            selected={value === entries.clientAccessTier}
            onPress={() => change({ clientAccessTier: value })}
          >
            <NameLines name={label} details={[helper]} />
          </SelectableRow>
        ))}
      </FormField>
    </Sheet>
  );
}
