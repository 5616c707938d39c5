import { View } from 'react-native';
import { useAppTheme } from '@/shell/theme';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';

export function SuccessMessage({ message }: { message: string }) {
  const { colors } = useAppTheme();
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
        backgroundColor: colors.successSoft,
      }}
    >
      <View style={{ paddingTop: 1.5 }}>
        <Icon name="check-circle" size={17} color={colors.success} />
      </View>
      <Text style={{ flex: 1, fontSize: 13.5, lineHeight: 20, fontWeight: '600', color: colors.success }}>
        {message}
      </Text>
    </View>
  );
}
