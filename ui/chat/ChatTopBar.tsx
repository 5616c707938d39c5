import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { IconButton } from '@/ui/IconButton';
import { space } from '@/ui/layout';
import { PageHead } from '@/ui/navigation/PageHead';
import { usePageTitle } from '@/ui/navigation/usePageTitle';
import { Text } from '@/ui/Text';
import { useAppTheme } from '@/ui/theme/theme';

export interface ChatTopBarProps {
  /** Also the title of the browser's tab. */
  title: string;
  onBack: () => void;
  /** A line below the title: the thread's status. */
  children?: ReactNode;
}

/** The header of a thread that fills the window. */
export function ChatTopBar({ title, onBack, children }: ChatTopBarProps) {
  const { colors } = useAppTheme();
  usePageTitle(title);
  return (
    <PageHead style={[styles.bar, { borderBottomColor: colors.border }]}>
      <IconButton icon="arrow-left" label="Back" onPress={onBack} />
      <View style={styles.texts}>
        <Text kind="heading" accessibilityRole="header" aria-level={1} numberOfLines={2}>
          {title}
        </Text>
        {children}
      </View>
    </PageHead>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingLeft: space.xs,
    paddingRight: space.lg,
    paddingVertical: space.sm,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  texts: { flex: 1, minWidth: 0, gap: space.xs },
});
