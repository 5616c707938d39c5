import { View } from 'react-native';
import { toOfficeEntries } from '@/screens/admin/staff/policy/policyEntries';
import type { PolicyFormState } from '@/screens/admin/staff/policy/usePolicyForm';
import { BUILT_IN_OFFICE } from '@/services/staff/policy/builtInOffice';
import { AdminSectionCard } from '@/ui/admin/AdminSectionCard';
import { AdminStatusBadge } from '@/ui/admin/AdminStatusBadge';
import { Button } from '@/ui/Button';
import { EqualColumns } from '@/ui/EqualColumns';
import { TextField } from '@/ui/forms/TextField';
import { space } from '@/ui/layout';
import { lines } from '@/ui/styles/lines';

const FIELDS = [
  { name: 'label', label: 'Office name', placeholder: 'Office name' },
  {
    name: 'latitude',
    label: 'Latitude',
    placeholder: String(BUILT_IN_OFFICE.latitude),
    inputMode: 'decimal',
  },
  {
    name: 'longitude',
    label: 'Longitude',
    placeholder: String(BUILT_IN_OFFICE.longitude),
    inputMode: 'decimal',
  },
  {
    name: 'radiusMeters',
    label: 'Allowed radius',
    placeholder: '150',
    inputMode: 'numeric',
    hint: 'Meters from the office point.',
  },
] as const;

export function OfficeFields({
  entries,
  change,
  columns,
}: Pick<PolicyFormState, 'entries' | 'change'> & { columns: number }) {
  return (
    <AdminSectionCard
      title="Office location"
      subtitle="Used for staff login, logout, clock-in, and clock-out checks."
      rightSlot={
        entries.isOfficeActive === null ? (
          <AdminStatusBadge label="Not configured" tone="warning" />
        ) : (
          <AdminStatusBadge label="Configured" tone="success" />
        )
      }
    >
      <View style={lines.row}>
        <Button
          small
          kind="secondary"
          icon="map-pin"
          label="Use Head Office"
          onPress={() => change(toOfficeEntries(BUILT_IN_OFFICE))}
        />
      </View>
      <EqualColumns columns={columns} gap={space.lg}>
        {FIELDS.map(({ name, ...field }) => (
          <TextField
            key={name}
            {...field}
            value={entries[name]}
            onChangeText={(text) => change({ [name]: text, isOfficeActive: true })}
          />
        ))}
      </EqualColumns>
    </AdminSectionCard>
  );
}
