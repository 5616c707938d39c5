import { View } from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';

/** The box that says inline why something failed. Takes no room without a message. */
export function AuthErrorMessage({ message }: { message?: string }) {
  const { colors } = useAppTheme();
  if (!message) return null;
  return (
    <View
      aria-live="polite"
      style={{
        flexDirection: 'row',
        gap: 10,
        marginBottom: 14,
        paddingHorizontal: 14,
        paddingVertical: 12,
        borderRadius: 14,
        backgroundColor: colors.dangerSoft,
      }}
    >
      <View style={{ paddingTop: 1.5 }}>
        <Icon name="alert-circle" size={17} color={colors.danger} />
      </View>
      <Text style={{ flex: 1, fontSize: 13.5, lineHeight: 20, fontWeight: '600', color: colors.danger }}>
        {message}
      </Text>
    </View>
  );
}
