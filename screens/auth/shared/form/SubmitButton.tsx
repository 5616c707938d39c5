import { ActivityIndicator } from 'react-native';
import { Pressable } from '@/ui/Pressable';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

export interface SubmitButtonProps {
  label: string;
  accessibilityLabel?: string;
  running: boolean;
  disabled?: boolean;
  onPress: () => void;
}

export function SubmitButton({
  label,
  accessibilityLabel = label,
  running,
  disabled = running,
  onPress,
}: SubmitButtonProps) {
  const { colors, isDark } = useAppTheme();
  const ink = isDark ? '#1D2939' : '#FFFFFF';
  return (
    <Pressable
      accessibilityLabel={accessibilityLabel}
      aria-busy={running}
      disabled={disabled}
      disabledOpacity={0.82}
      pressedOpacity={0.82}
      onPress={onPress}
      style={{
        height: 58,
        marginTop: 6,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: 18,
        backgroundColor: colors.text,
      }}
    >
      {running ? (
        <ActivityIndicator aria-hidden color={ink} />
      ) : (
        <Text style={{ fontSize: 17, lineHeight: 24, fontWeight: '800', color: ink }}>{label}</Text>
      )}
    </Pressable>
  );
}
