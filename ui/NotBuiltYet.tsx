import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/Text';
import { space } from '@/ui/layout';
import { useAppTheme } from '@/shell/theme';

/** Stands where a screen will be. */
export function NotBuiltYet({ title, children }: { title: string; children?: ReactNode }) {
  const { colors } = useAppTheme();
  return (
    <View
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: space.lg,
        padding: space.xl,
        backgroundColor: colors.background,
      }}
    >
      <Text style={{ color: colors.soft, textAlign: 'center' }}>{title} isn't available yet.</Text>
      {children}
    </View>
  );
}
