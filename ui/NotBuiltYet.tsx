import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { space } from '@/ui/layout';
import { useGoBack } from '@/ui/navigation/useGoBack';
import { useAppTheme } from '@/shell/theme';
import { usePageTitle } from '@/ui/navigation/usePageTitle';

export interface NotBuiltYetProps {
  title: string;
  /** For screens that no navigation bar leads away from. */
  back?: boolean;
  children?: ReactNode;
}

/** Stands where a screen will be. */
export function NotBuiltYet({ title, back = false, children }: NotBuiltYetProps) {
  const { colors } = useAppTheme();
  const goBack = useGoBack('/');
  usePageTitle(title);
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
      <Text style={{ color: colors.soft, textAlign: 'center' }}>{title} will be available later.</Text>
      {back && <Button kind="secondary" label="Back" icon="arrow-left" onPress={goBack} />}
      {children}
    </View>
  );
}
