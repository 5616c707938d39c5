import { StyleSheet, View } from 'react-native';
import { Chip } from '@/ui/lists/FilterChips';
import type { UserRole } from '@/values/userRole';

export const ROLES = [
  { value: 'client', label: 'Client', tone: 'success' },
  { value: 'staff', label: 'Staff', tone: 'info' },
  { value: 'admin', label: 'Admin', tone: 'purple' },
] as const;

interface RoleChipsProps {
  /** If this isn't one of `ROLES`, no chip is selected. */
  role: string;
  disabled?: boolean;
  onSelect: (role: UserRole) => void;
}

export function RoleChips({ role, disabled, onSelect }: RoleChipsProps) {
  return (
    <View style={styles.chips}>
      {ROLES.map(({ value, label, tone }) => (
        <Chip
          small
          key={value}
          label={label}
          selected={value === role}
          {...(value === role && { tone, icon: 'check' })}
          disabled={disabled}
          onPress={() => onSelect(value)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ chips: { flexDirection: 'row', gap: 6 } });
